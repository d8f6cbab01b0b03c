#include "FormChanges.h"

#include "model/names/Groups.h"

#include <algorithm>
#include <cstdlib>

namespace {

using enum FormChange::Kind;
using namespace FormEdition;
using StatementGroup::Balance, StatementGroup::Report;

constexpr FormChange all[] = {
#include "../../../data/form-changes.inc"
};

const FormChange *find(int statement, int edition, auto &&fits)
{
    const auto found = std::ranges::find_if(
        all, [&](const FormChange &c) { return c.statement == statement && c.edition == edition && fits(c); });
    return found == std::end(all) ? nullptr : &*found;
}

// A sub-row follows its parent, and becomes a part of it where the form does not have the sub-row.
int lineLikeParent(const TFinGlobalInpItem &line, int edition, int neighbour)
{
    const auto *parent = static_cast<const TFinGlobalInpItem *>(line.parent());
    const bool isListed = !line.GetItemName(neighbour).isEmpty();
    if (!parent)
        return isListed ? line.GetIdentNo() : 0;
    const int above = lineInNeighbour(*parent, edition, neighbour);
    if (!isListed || std::abs(above) != parent->GetIdentNo())
        return above;
    return above < 0 ? -line.GetIdentNo() : line.GetIdentNo();
}

} // namespace

std::span<const FormChange> formChanges() { return all; }

bool hasFormChanges(int statement, int edition)
{
    return find(statement, edition, [](const FormChange &) { return true; });
}

int lineInNeighbour(const TFinGlobalInpItem &line, int edition, int neighbour)
{
    const int ident = line.GetIdentNo(), statement = line.GetGroupNo(), newer = std::max(edition, neighbour);
    const bool forward = neighbour > edition;
    const auto leaves = [&](const FormChange &c) { return c.line == ident && (c.kind == GoesInto || c.kind == Ends); };
    const auto comes = [&](const FormChange &c) {
        return c.line == ident && (c.kind == WasPartOf || c.kind == Begins);
    };
    if (const FormChange *change = forward ? find(statement, newer, leaves) : find(statement, newer, comes))
        return change->other;
    if (!forward && (line.GetItemName(neighbour).isEmpty() || find(statement, newer, leaves))) {
        const FormChange *source = find(
            statement, newer, [&](const FormChange &c) { return c.kind == GoesInto && std::abs(c.other) == ident; });
        if (source)
            return source->other < 0 ? -source->line : source->line;
    }
    return lineLikeParent(line, edition, neighbour);
}
