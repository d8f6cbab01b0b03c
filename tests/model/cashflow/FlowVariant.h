#pragma once

#include "tests/model/StatementVariant.h"

#include "model/cashflow/FactInputFlowFamily.h"

#include <QTemporaryDir>

// A fact variant whose cash-flow report a test fills. Lines are known by the codes of their period's form.
struct FlowVariant {
    using Values = std::vector<int>;
    using Lines = std::vector<std::pair<int, int>>; // code and amount

    static ProjectCreateStruct wishes(PeriodKind kind, QDate start, int periods)
    {
        return wishesFor(true, ProjectCreateStruct::Production, kind, start.addMonths(monthsPerPeriod(kind)),
            start.addMonths(periods * monthsPerPeriod(kind)));
    }
    FlowVariant(PeriodKind kind, QDate start, int periods, const TProject *changed = nullptr, QDate workStart = {})
    {
        const ProjectCreateStruct wanted = withWorkStart(wishes(kind, start, periods), workStart);
        project =
            createVariant({.templateName = QStringLiteral(TEMPLATES "/") + templateFor(wanted), .changed = changed},
                wanted, &statementHost());
    }
    explicit FlowVariant(Owned<TProject> variant) : project(std::move(variant)) { }

    TFactInputFlowFamily &report() const { return familyOf<TFactInputFlowFamily>(*project, Family::CashFlow); }
    TCustomFactFlowItem &line(int period, int code) const
    {
        TCustomFactFlowItem *row = report().FindRowByCode(report().GetFormEdition(period), code);
        if (!row)
            throw std::runtime_error("no line " + std::to_string(code));
        return *row;
    }

    // As a user does, one after the other.
    void enter(int period, const Lines &lines, int column = 0)
    {
        for (const auto &[code, amount] : lines)
            project->command([&] { line(period, code).SetData(period, column, Fixed::whole(amount)); });
    }
    // As an import does: no total follows.
    void put(int period, const Lines &lines, int column = 0)
    {
        project->command([&] {
            for (const auto &[code, amount] : lines)
                line(period, code).put(period, column, Fixed::whole(amount));
        });
    }
    void setCumulative(bool on)
    {
        project->command([&] { report().SetCumulative(on); });
    }
    TCustomFactFlowItem &add(int period, int parentIdent, const char16_t *name, int code = 0)
    {
        TCustomFactFlowItem *row = nullptr;
        project->command(
            [&] { row = &report().addUserRow(*report().lineAt(period, parentIdent), QString::fromUtf16(name), code); });
        return *row;
    }

    Values at(int period, const std::vector<int> &codes, int column = 0) const
    {
        Values values;
        for (int code : codes)
            values.push_back(int(line(period, code).GetData(period, column).toReal()));
        return values;
    }
    Values series(int ident, int first = 1) const
    {
        Values values;
        for (int period = first; period <= project->periods().lastIndex(); ++period)
            values.push_back(int(report().amount(ident, period, 0).toReal()));
        return values;
    }
    std::vector<int> identsBelow(int edition, int ident) const
    {
        std::vector<int> idents;
        for (const TVyrItem *row : report().line(edition, ident)->branches())
            idents.push_back(row->GetIdentNo());
        return idents;
    }
    std::vector<int> problems() const
    {
        std::vector<int> ids;
        for (const TErrorList *list : {&report().errors, &report().warnings}) {
            for (const TErrorItem &problem : *list)
                ids.push_back(problem.MessageID);
        }
        return ids;
    }

    FlowVariant reopened() const
    {
        const QTemporaryDir folder;
        project->SaveToFile(folder.filePath(QStringLiteral("flows.var")));
        return FlowVariant(openVariant(folder.filePath(QStringLiteral("flows.var")), &statementHost()));
    }

    Owned<TProject> project;
};
