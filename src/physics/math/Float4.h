#pragma once

#include <cmath>
#include <cstdint>
#include <cstring>

#ifdef __SSE2__
#include <emmintrin.h>
#elif defined(__aarch64__)
#include <arm_neon.h>
#endif

// Four floats in one SIMD register. Operators, comparisons and ?: treat each lane as they would treat a
// float, to the last bit.
namespace Kelo::Math {

using Float4 = float __attribute__((vector_size(16)));
using LaneMask = int32_t __attribute__((vector_size(16)));

inline Float4 Sqrt(Float4 lanes) {
#ifdef __SSE2__
    return _mm_sqrt_ps(lanes);
#elif defined(__aarch64__)
    return vsqrtq_f32(lanes);
#else
    for (int i = 0; i < 4; i++) lanes[i] = std::sqrt(lanes[i]);
    return lanes;
#endif
}

inline Float4 Abs(Float4 lanes) {
    return reinterpret_cast<Float4>(reinterpret_cast<LaneMask>(lanes) & 0x7FFFFFFF);
}

inline bool IsAny(LaneMask mask) {
#ifdef __SSE2__
    return _mm_movemask_ps(reinterpret_cast<__m128>(mask)) != 0;
#else
    return (mask[0] | mask[1] | mask[2] | mask[3]) != 0;
#endif
}

// Transposes a 4 x 4 matrix: from one register for each record to one register for each field, and back.
inline void Transpose(Float4& a, Float4& b, Float4& c, Float4& d) {
    const Float4 ab = __builtin_shufflevector(a, b, 0, 4, 1, 5);
    const Float4 cd = __builtin_shufflevector(c, d, 0, 4, 1, 5);
    const Float4 abHigh = __builtin_shufflevector(a, b, 2, 6, 3, 7);
    const Float4 cdHigh = __builtin_shufflevector(c, d, 2, 6, 3, 7);
    a = __builtin_shufflevector(ab, cd, 0, 1, 4, 5);
    b = __builtin_shufflevector(ab, cd, 2, 3, 6, 7);
    c = __builtin_shufflevector(abHigh, cdHigh, 0, 1, 4, 5);
    d = __builtin_shufflevector(abHigh, cdHigh, 2, 3, 6, 7);
}

// Reads and writes the same fields of four records at once. Of several fields, only the first is named: the
// others follow it in the record without a gap, which is asserted below the record's definition.
template <class Record>
struct FourRecords {
    Record* const records[4];

    FourRecords(Record* all, const int16_t (&indices)[4])
        : records{all + indices[0], all + indices[1], all + indices[2], all + indices[3]} {}

    Float4 Load(float Record::*field) const {
        return Float4{records[0]->*field, records[1]->*field, records[2]->*field, records[3]->*field};
    }
    template <class Field>
    void Load(Field Record::*first, Float4& x, Float4& y) const {
        const Float4 ab = reinterpret_cast<Float4>(Pairs{Read<double>(0, first), Read<double>(1, first)});
        const Float4 cd = reinterpret_cast<Float4>(Pairs{Read<double>(2, first), Read<double>(3, first)});
        x = __builtin_shufflevector(ab, cd, 0, 2, 4, 6);
        y = __builtin_shufflevector(ab, cd, 1, 3, 5, 7);
    }
    template <class Field>
    void Load(Field Record::*first, Float4& x, Float4& y, Float4& z, Float4& w) const {
        x = Read<Float4>(0, first), y = Read<Float4>(1, first);
        z = Read<Float4>(2, first), w = Read<Float4>(3, first);
        Transpose(x, y, z, w);
    }
    template <class Field>
    void Store(Field Record::*first, Float4 x, Float4 y) const {
        const Pairs ab = reinterpret_cast<Pairs>(__builtin_shufflevector(x, y, 0, 4, 1, 5));
        const Pairs cd = reinterpret_cast<Pairs>(__builtin_shufflevector(x, y, 2, 6, 3, 7));
        Write(0, first, ab[0]), Write(1, first, ab[1]);
        Write(2, first, cd[0]), Write(3, first, cd[1]);
    }
    template <class Field>
    void Store(Field Record::*first, Float4 x, Float4 y, Float4 z, Float4 w) const {
        Transpose(x, y, z, w);
        Write(0, first, x), Write(1, first, y), Write(2, first, z), Write(3, first, w);
    }

  private:
    using Pairs = double __attribute__((vector_size(16)));

    // Copied as bytes, because a record needn't be aligned as lanes have to be.
    template <class Row, class Field>
    Row Read(int index, Field Record::*first) const {
        Row row;
        std::memcpy(&row, &(records[index]->*first), sizeof(row));
        return row;
    }
    template <class Row, class Field>
    void Write(int index, Field Record::*first, Row row) const {
        void* const target = &(records[index]->*first);
        std::memcpy(target, &row, sizeof(row));
    }
};

}  // namespace Kelo::Math
