#pragma once

#include "base/files/TagWriter.h"
#include "model/rows/ItemParams.h"
#include "model/rows/StdRow.h"

// A total that keeps the way in which the costs below it are entered. Each class passes a change on by its own rule,
// and reads the value as its old files have it.
template<class Base, Entry AtFirst = Entry::Whole> class WithEntry : public Base {
public:
    using Base::Base;

    Entry GetInTotal() const override { return m_entry; }

    void take(const StdRow &row) override
    {
        Base::take(row);
        m_entry = row.entry;
    }

    void CreateParam(const ItemParams &params) override
    {
        Base::CreateParam(params);
        if (params.entry)
            this->SetInTotal(*params.entry);
    }

    void SaveHeadToStream(TagWriter &writer) const override
    {
        Base::SaveHeadToStream(writer);
        writer.WriteInteger(int(m_entry));
    }

protected:
    Entry m_entry = AtFirst;
};
