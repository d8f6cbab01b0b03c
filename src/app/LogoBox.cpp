#include "LogoBox.h"

#include "widgets/MsgUtils.h"

#include <QCoreApplication>
#include <QLabel>
#include <QProgressBar>
#include <QVBoxLayout>

using namespace Qt::StringLiterals;

TLogoBox::TLogoBox() : QWidget(nullptr, Qt::SplashScreen)
{
    constexpr int Moment = 300; // milliseconds: a window that comes and goes at once would only flicker

    auto *name = new QLabel(u"Tarvik"_s);
    QFont large = font();
    large.setPointSizeF(2 * large.pointSizeF());
    name->setFont(large);
    auto *progress = new QProgressBar;
    progress->setTextVisible(false);
    auto *layout = new QVBoxLayout(this);
    layout->setContentsMargins(32, 24, 32, 24);
    layout->setSpacing(16);
    layout->addWidget(name);
    layout->addWidget(new QLabel(u"Отчетность и бизнес-планы предприятий"_s));
    layout->addWidget(progress);
    m_started.start();
    connect(progress, &QProgressBar::valueChanged, this, [this, progress](int value) {
        if (isVisible() || m_started.elapsed() < Moment || value == progress->maximum())
            return;
        show();
        QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents); // or it stays empty while data is read
    });
    shell().setSplash(progress);
}

TLogoBox::~TLogoBox() { shell().setSplash(nullptr); }
