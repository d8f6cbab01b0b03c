#pragma once

#include "VyrItem.h"

// A row that stands for another one, its source, which gives its name, help topic and import key. It has an id of its
// own, and a class derived from it has values of its own.
class TDataItem : public TVyrItem {
public:
    using TVyrItem::TVyrItem;

    TVyrItem *source() const { return m_source; }
    void SetSourceItem(TVyrItem *source) { m_source = source; }

    QString GetName() const override { return m_source ? m_source->GetName() : QString(); }
    int GetHelpContext() const override { return m_source ? m_source->GetHelpContext() : 0; }
    ImportKey importKey() const override { return m_source ? m_source->importKey() : ImportKey(); }

private:
    TVyrItem *m_source = nullptr;
};

// A proxy that returns one fixed value code of its source for every code.
class TAdapterItem : public TDataItem {
public:
    using TDataItem::TDataItem;

    void setValueCode(int code) { m_code = code; }

    Fixed GetData(int period, int) const override { return source() ? source()->GetData(period, m_code) : Fixed(); }
    Kind GetValueKind(int) const override { return source() ? source()->GetValueKind(m_code) : Kind::None; }

private:
    int m_code = 0;
};
