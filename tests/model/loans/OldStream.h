#pragma once

#include "tests/model/TestPlan.h"

#include <QScopedValueRollback>

#include <map>

// Writes families and rows as older versions of the program did, with any values, and reads them into a plan.
class OldStream {
public:
    using Columns = std::map<int, Numbers>; // from period 1 on; all other cells hold 0

    OldStream(TProject &plan, int fileVersion) : version(fileVersion), m_plan(plan) { }

    void familyHead(int family)
    {
        hostHead();
        out.WriteInteger(family);
    }
    void rowHead(ItemId id, std::uint32_t flags = 0, int columnCount = 0, const Columns &columns = {})
    {
        hostHead();
        for (int field : {int(id.group), int(id.ident), 0, 0, int(id.ident), int(flags)})
            out.WriteInteger(field);
        if (version >= 27 && columnCount > 0)
            out.WriteInteger(columnCount);
        for (int column = 0; column < columnCount; ++column) {
            Numbers values = columns.contains(column) ? columns.at(column) : Numbers();
            values.resize(std::size_t(m_plan.periods().lastIndex()));
            out.writeRaw(Fixed());
            for (double value : values)
                out.writeRaw(number(value));
        }
    }
    void name(const char16_t *text = u"")
    {
        out.WriteString(text);
        out.WriteInteger(0); // its help topic
    }
    template<class Write> void list(int count, Write write)
    {
        out.WriteInteger(count);
        out.WriteListBegin();
        write();
        out.WriteListEnd();
    }

    // The objects take what was written, in this order; then the plan is parsed and calculated as after opening.
    void readInto(std::initializer_list<TVyrObject *> objects) const
    {
        m_plan.bulk([&] {
            const QScopedValueRollback opened(m_plan.formatVersion, version);
            TagReader reader(out.bytes());
            for (TVyrObject *object : objects)
                object->LoadFromStream(reader);
            EXPECT_EQ(reader.left(), 0);
            m_plan.ParseFamilies();
        });
    }

    const int version;
    TagWriter out;

private:
    void hostHead()
    {
        out.WriteInteger(0);
        out.WriteBoolean(false);
        out.WriteBoolean(false);
    }

    TProject &m_plan;
};
