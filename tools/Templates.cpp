#include "templates/GlobalRows.h"
#include "templates/Layouts.h"
#include "templates/VariantTemplates.h"

#include "model/ModelClasses.h"

#include <cstdio>

// Compiles the readable tables of data/seed into the files that variants are made from:
//     templates SOURCE-FOLDER TEMPLATES-FOLDER LAYOUTS-FOLDER

using namespace Qt::StringLiterals;

int main(int argc, char **argv)
try {
    if (argc != 4)
        return 2;
    registerModelClasses();
    const QDir source(QString::fromLocal8Bit(argv[1])), templates(QString::fromLocal8Bit(argv[2])),
        layouts(QString::fromLocal8Bit(argv[3]));
    GlobalInfo info;
    fillGlobalInfo(info, source.filePath(u"global"_s));
    info.SaveToFile(templates.filePath(u"InputGlobalInfo.MNG"_s));
    writeVariantTemplates(info, source, templates);
    writeLayouts(info, source.filePath(u"layouts"_s), layouts);
    return 0;
} catch (const std::exception &error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
