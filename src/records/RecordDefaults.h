#pragma once

// A component of a template that knows what a record of it should say where its author wrote nothing.
template <class Record>
class RecordDefaults {
  public:
    virtual Record DefaultRecord() const = 0;

  protected:
    ~RecordDefaults() = default;
};
