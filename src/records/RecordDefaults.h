#pragma once

// A component of a template that provides default values for records of its type. LevelText uses them for
// fields that a hand-written level leaves out.
template <class Record>
class RecordDefaults {
  public:
    virtual Record DefaultRecord() const = 0;

  protected:
    ~RecordDefaults() = default;
};
