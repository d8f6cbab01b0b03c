#include "WriterLibrary.h"

#include "writers/HtmlPage.h"
#include "writers/TargetFile.h"

// The library of HTML documents: its entry point; all else in it is hidden.

std::int32_t DoHTMLExport(const QString &file, const IRTFExport *document)
{
    constexpr auto Unexpected = std::int32_t(0x8000FFFF), Fail = std::int32_t(0x80004005);
    if (!document || document->GetSectionCount() == 0)
        return Unexpected;
    bool isOpen = false;
    try {
        replaceDocument(file, [&](const Sink &sink) {
            isOpen = true;
            writeHtml(*document, sink);
        });
    } catch (const std::exception &) {
        return isOpen ? Unexpected : Fail;
    }
    return 0;
}
