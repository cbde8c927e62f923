#pragma once

#include <memory>

#include "engine/scene/Component.h"
#include "engine/sound/Sound.h"
#include "view/audio/Biquad.h"

enum class FilterType { Allpass, LowPass, Notch, LowShelf, HighShelf };

// Filters the sound of one voice. Changes of the settings are heard from the next LateUpdate on.
class MFilter : public engine::Component {
    FIELDS(MFilter)
    FilterType Type = FilterType::HighShelf;
    double Q = 0.6;
    double Frequency = 250.0;
    double Gain = 0.0;  // in decibels; only for the shelf filters
    float Vol = 1.0f;

    void LateUpdate() override;
    void Destroyed() override;

    void AttachTo(engine::Voice voice);
    const Biquad::Coefficients& GetCoefficients() const { return m_Coefficients; }
    Biquad& GetBiquad() const { return *m_Biquad; }

  private:
    Biquad::Coefficients ComputeCoefficients() const;

    Biquad::Coefficients m_Coefficients;
    std::shared_ptr<Biquad> m_Biquad = std::make_shared<Biquad>();
    engine::Voice m_Voice;
};
