#include "views/map/pictures/formmap.h"

#include "foundation/files.h"
#include "map/layers/footprint.h"
#include "toolkit/forms/menu.h"
#include "toolkit/forms/picturebox.h"
#include "toolkit/look/look.h"
#include "valuation/open/openvaluation.h"

#include <QFile>
#include <QPainter>
#include <QProgressBar>
#include <QStyle>

// What each file shows that this run of the program has drawn, by its path.
static QHash<QString, QString> drawnSubjects;

// ---- its parts

// Lower than those that tell how far something is.
class FormMap::BusyBar : public QProgressBar {
public:
    BusyBar()
    {
        setRange(0, 0);
        setFixedSize(minimumSizeHint());
    }
    // Or else the column would grow whenever it appears, and push the one beside it.
    void keepPlace(bool keep)
    {
        QSizePolicy policy = sizePolicy();
        policy.setRetainSizeWhenHidden(keep);
        setSizePolicy(policy);
    }
    QSize minimumSizeHint() const override { return {80, 8}; }
};

// Keeps the place of a picture that is on its way, so that the form doesn't jump when it comes.
class FormMap::Picture : public PictureBox {
public:
    explicit Picture(int height)
    {
        if (height) {
            setMinimumHeight(height);
            return;
        }
        // As high as its picture is at the width that the form gives it, so that no empty bands stand around a map.
        QSizePolicy policy(QSizePolicy::Expanding, QSizePolicy::Preferred);
        policy.setHeightForWidth(true);
        setSizePolicy(policy);
        setMinimumWidth(400);
    }
    void expect(const QSize &size)
    {
        expected = size;
        updateGeometry();
        update();
    }
    int heightForWidth(int width) const override
    {
        constexpr int highest = 640;
        return shape().scaled(width, highest, Qt::KeepAspectRatio).height();
    }

protected:
    void paintEvent(QPaintEvent *event) override
    {
        PictureBox::paintEvent(event);
        if (!isEmpty() || expected.isEmpty())
            return;
        const QSize shown = expected.scaled(size(), Qt::KeepAspectRatio);
        const QRect place = QStyle::alignedRect(layoutDirection(), Qt::AlignCenter, shown, rect());
        QPainter painter(this);
        painter.fillRect(place, look::colour(look::Colour::Ground));
        painter.setPen(look::colour(look::Colour::Muted));
        painter.drawText(place, Qt::AlignCenter, "Mapa se připravuje ...");
    }

private:
    QSize shape() const { return isEmpty() ? expected : pictureSize(); }

    QSize expected;
};

// ---- what it is about

QString valuedOnMap(const LoadedSheets &sheets)
{
    size_t hash = 0;
    Footprints footprints;
    for (const auto &sheet : sheets.items) {
        sheet->forEachItem([&hash](const auto &item) { hash += item.inSubject ? qHash(item.IdKN) : 0; });
        hash += footprints.area(sheet->KU_Kod) ? qHash(sheet->KU_Kod) : 0; // without it there are no outlines
    }
    return QString::number(hash);
}

FormMap::FormMap(Form &form, Rules given)
    : QObject(&form)
    , form(form)
    , rules(std::move(given))
    , busy(new BusyBar)
    , picture(new Picture(rules.height))
{
    const Controls &controls = rules.controls;
    const auto own = [this](const char *text) { return rules.name.isEmpty() ? text : text + (": " + rules.name); };
    settings = form.range([&] {
        form.button(controls.button, "Nastavit mapu", "map", [this] { chooseDistance(); }).named(own("Nastavit mapu"));
        form.label(controls.distance, {}).beside();
    });
    form.add(controls.busy, {}, busy).beside().named(own("Mapa se připravuje"));
    reason = &form.warning({});
    form.warning(controls.failure, {}).named(own("Proč mapa chybí")).link("Zkusit znovu", [this] {
        this->form[rules.controls.button].setFocus(); // rather than whatever follows the link, which goes
        tryAgain();
    });
    form.add(controls.picture, {}, picture).fill().named(rules.name);
}

void FormMap::update()
{
    const std::optional<ShownMap> shown = rules.shown();
    const bool hasPlace = shown && !shown->subject.isEmpty();
    settings.setVisible(hasPlace);
    busy->keepPlace(hasPlace);
    if (!hasPlace)
        return showNothing(shown ? shown->unknownPlace : QString());

    const QString around =
        shown->distance ? QString("okolí +%1 %2").arg(shown->distance).arg(rules.unit) : "vypnutá mapa";
    form[rules.controls.distance].setText(around);
    const QString file = g_Posudek.folders.work + '/' + shown->fileName, subject = around + ' ' + shown->subject;
    if (std::exchange(path, file) != file) {
        picture->Clear(); // it shows something else
        asked.clear();
    }
    if (!shown->distance) {
        QFile::remove(path);
        return showNothing();
    }
    if (std::exchange(asked, subject) == subject)
        return;
    if (drawnSubjects.value(path) == subject && FileExists(path)) {
        drawing.drop();
        return showPicture();
    }
    draw(*shown, subject);
}

// ---- showing

// Meanwhile the former picture stays.
void FormMap::draw(const ShownMap &shown, const QString &subject)
{
    drawnSubjects.remove(path);
    MapSketch sketch = shown.sketch();
    if (sketch.isEmpty()) {
        QFile::remove(path);
        return showNothing(shown.emptySketch);
    }
    picture->expect(sketch.size());
    showStates(true);
    drawing.draw(std::move(sketch), path, [this, subject](const MapPicture &drawn) {
        if (!drawn.isWritten())
            return showFailure(drawn.error);
        drawnSubjects[path] = subject;
        showPicture();
    });
}

void FormMap::showPicture()
{
    picture->expect({});
    picture->LoadImageFile(path);
    picture->updateGeometry();
    showStates(false);
}

void FormMap::showFailure(const QString &why)
{
    picture->expect({});
    picture->Clear();
    showStates(false, why);
}

void FormMap::showNothing(const QString &why)
{
    drawing.drop();
    asked.clear();
    picture->expect({});
    picture->Clear();
    showStates(false, {}, why);
}

void FormMap::showStates(bool isBusy, const QString &failed, const QString &nothing)
{
    FormItem &failure = form[rules.controls.failure];
    failure.setText(failed);
    failure.setVisible(!failed.isEmpty());
    reason->setText(nothing);
    reason->setVisible(!nothing.isEmpty());
    form[rules.controls.busy].setVisible(isBusy);
    const bool hasPicture = isBusy || !picture->isEmpty();
    form[rules.controls.picture].setVisible(hasPicture);
    emit pictureShown(hasPicture);
}

// ---- what the user does

void FormMap::chooseDistance()
{
    ChoiceMenu menu;
    for (const quint32 distance : rules.distances)
        menu.add(distance, QString(" okolí + %1 %2").arg(distance).arg(rules.unit));
    const auto chosen =
        menu.line().add(0, " vypnout mapu").choose(form[rules.controls.button].widget(), ChoiceMenu::Below);
    if (!chosen)
        return;
    rules.setDistance(*chosen);
    drawnSubjects.remove(path);
    tryAgain();
}

void FormMap::tryAgain()
{
    asked.clear();
    update();
}
