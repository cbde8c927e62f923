/*
 * Computes filter coefficients from the component's settings and passes them to the Biquad that
 * processes the voice's samples. AttachTo installs that Biquad on a voice, LateUpdate retunes it
 * every time it runs, and Destroyed removes it from the voice. Before the first LateUpdate the
 * Biquad has its default coefficients, which leave the sound unfiltered.
 */
#include "view/audio/MFilter.h"

#include <cmath>
#include <numbers>

#include "engine/content/FieldValues.h"

FIELDS_OF(MFilter, Type, Q, Frequency, Gain, Vol)

namespace {

// The formulas of the two shelf filters differ only in signs: `side` is 1 for the low shelf and -1 for the
// high one.
Biquad::Coefficients Shelf(double side, double gain, double cosW0, double alpha) {
    // A is the square root of the linear gain: 20 dB give about 3.16, for a tenfold amplitude. At
    // 0 dB A is 1, the b and a coefficients become equal, and the filter changes nothing.
    const double A = std::pow(10.0, gain / 40.0), s = 2.0 * std::sqrt(A) * alpha, c = side * cosW0;
    return {.b0 = A * ((A + 1.0) - (A - 1.0) * c + s),
            .b1 = side * 2.0 * A * ((A - 1.0) - (A + 1.0) * c),
            .b2 = A * ((A + 1.0) - (A - 1.0) * c - s),
            .a0 = (A + 1.0) + (A - 1.0) * c + s,
            .a1 = side * -2.0 * ((A - 1.0) + (A + 1.0) * c),
            .a2 = (A + 1.0) + (A - 1.0) * c - s};
}

}  // namespace

void MFilter::AttachTo(engine::Voice voice) {
    // Take the effect off the previous voice first, since the Biquad's delayed samples can follow
    // only one voice.
    m_Voice.SetEffect(nullptr);
    m_Voice = voice;
    m_Voice.SetEffect(m_Biquad);
}

void MFilter::LateUpdate() {
    m_Coefficients = ComputeCoefficients();
    m_Biquad->Tune(m_Coefficients, Vol);
}

void MFilter::Destroyed() {
    m_Voice.SetEffect(nullptr);
}

// The formulas are those of R. Bristow-Johnson's Audio EQ Cookbook.
Biquad::Coefficients MFilter::ComputeCoefficients() const {
    // The angle by which a tone at Frequency advances per sample; a quarter of the sample rate
    // gives pi / 2. Q is a divisor below and must not be 0.
    const double w0 = 2.0 * std::numbers::pi * Frequency / engine::Mixer::Rate;
    const double cosW0 = std::cos(w0), alpha = std::sin(w0) / (2.0 * Q);
    const auto withZeros = [&](double b0, double b1, double b2) {
        return Biquad::Coefficients{b0, b1, b2, 1.0 + alpha, -2.0 * cosW0, 1.0 - alpha};
    };
    switch (Type) {
        case FilterType::Allpass:
            return withZeros(1.0 - alpha, -2.0 * cosW0, 1.0 + alpha);
        case FilterType::LowPass:
            return withZeros((1.0 - cosW0) / 2.0, 1.0 - cosW0, (1.0 - cosW0) / 2.0);
        case FilterType::Notch:
            return withZeros(1.0, -2.0 * cosW0, 1.0);
        case FilterType::LowShelf:
            return Shelf(1.0, Gain, cosW0, alpha);
        case FilterType::HighShelf:
            return Shelf(-1.0, Gain, cosW0, alpha);
    }
    // Reached only if Type holds none of the listed values; the previous coefficients then stay in
    // use.
    return m_Coefficients;
}
