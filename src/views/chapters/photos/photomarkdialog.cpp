#include "views/chapters/photos/photomarkdialog.h"

#include "chapters/photoalbum.h"

#include <QBitmap>
#include <QButtonGroup>
#include <QGridLayout>
#include <QMouseEvent>
#include <QPainter>
#include <QScreen>
#include <QToolButton>

static constexpr int removeButton = 2187;
static constexpr int widestTools = 190;

// The picture as large as its place allows, with the chosen mark under the mouse.
class MarkCanvas : public QWidget {
public:
    MarkCanvas()
    {
        setMouseTracking(true);
        setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    }

    std::function<void(const QPoint &)> clicked; // with a pixel of the picture

    void showPicture(const QImage &shown, const std::optional<PhotoMark> &chosen)
    {
        picture = shown;
        mark = chosen;
        setCursor(mark ? Qt::CrossCursor : Qt::ArrowCursor);
        update();
    }

    QSize sizeHint() const override { return QSize(800, 600).boundedTo(screen()->availableSize() * 0.7); }

protected:
    void paintEvent(QPaintEvent *) override
    {
        QImage working = picture;
        if (mark && pointed)
            mark->drawOn(working, *pointed);
        QPainter painter(this);
        painter.setRenderHint(QPainter::SmoothPixmapTransform);
        painter.drawImage(place(), working);
    }
    void mouseMoveEvent(QMouseEvent *event) override { pointAt(pixelAt(event->position())); }
    void leaveEvent(QEvent *) override { pointAt({}); }
    void mousePressEvent(QMouseEvent *event) override
    {
        if (const auto pixel = pixelAt(event->position()); pixel && mark && event->button() == Qt::LeftButton)
            clicked(*pixel);
    }

private:
    QRectF place() const
    {
        QRectF fitted({}, QSizeF(picture.size()).scaled(size(), Qt::KeepAspectRatio));
        fitted.moveCenter(QRectF(rect()).center());
        return fitted;
    }
    std::optional<QPoint> pixelAt(const QPointF &point) const
    {
        if (!place().contains(point))
            return {};
        const QPointF pixel = (point - place().topLeft()) * picture.width() / place().width();
        return QPoint(int(pixel.x()), int(pixel.y()));
    }
    void pointAt(const std::optional<QPoint> &pixel)
    {
        pointed = pixel;
        if (mark)
            update();
    }

    QImage picture;
    std::optional<PhotoMark> mark;
    std::optional<QPoint> pointed;
};

namespace {

// Kept from one photograph to the next.
struct MarkStyle {
    int transparent = 1;
    int size = PhotoMark::Medium;
} markStyle;

} // namespace

FotoEditDlg::FotoEditDlg(MarkedPhoto &photo, QWidget *parent)
    : MyDialog(parent)
    , photo(photo)
    , canvas(new MarkCanvas)
    , shapes(new QButtonGroup(this))
{
    setWindowTitle("Úprava fotografie");
    canvas->clicked = [this](const QPoint &point) { stampAt(point); };
    form.record([] { return &markStyle; });
    form.add(8001, {}, canvas).named("Fotografie").fill();
    form.column(widestTools);
    form.group("Značka");
    form.add({}, createShapes());
    form.label("Vyberte značku a klikněte do fotografie.");
    form.group("Průhlednost");
    form.radio(2185, "plná barva", &MarkStyle::transparent, 0);
    form.radio(2186, "průhledné", &MarkStyle::transparent, 1);
    form.group("Velikost");
    form.radio(2171, "malá značka", &MarkStyle::size, PhotoMark::Small);
    form.radio(2172, "střední značka", &MarkStyle::size, PhotoMark::Medium);
    form.radio(2173, "velká značka", &MarkStyle::size, PhotoMark::Large);
    lowerButton(removeButton, "Odstranit značky", "draw-eraser", [this] {
        this->photo.removeMarks();
        showState();
    });
    okButton(1, "OK", "dialog-ok");
    form.DataToControls();
}

static QIcon iconOf(PhotoMark::Shape shape)
{
    const QPixmap stamp = QPixmap::fromImage(PhotoMark{shape, PhotoMark::Large}.stamp());
    return stamp.copy(QRegion(stamp.mask()).boundingRect());
}

QWidget *FotoEditDlg::createShapes()
{
    static constexpr int perRow = 3;
    static constexpr struct {
        int id;
        const char *name;
    } buttons[PhotoMark::ShapeCount] = {
        {1018, "Šipka zleva shora"}, {1019, "Šipka shora"}, {6103, "Šipka zprava shora"},
        {6104, "Šipka zleva"},       {6105, "Bod"},         {6106, "Šipka zprava"},
        {6107, "Šipka zleva zdola"}, {6108, "Šipka zdola"}, {6109, "Šipka zprava zdola"},
    };
    auto *square = new QWidget;
    auto *places = new QGridLayout(square);
    places->setContentsMargins({});
    places->setSpacing(look::spacing / 2);
    for (int shape = 0; shape < PhotoMark::ShapeCount; ++shape) {
        auto *button = new QToolButton;
        button->setProperty("look", "choice");
        button->setCheckable(true);
        button->setIcon(iconOf(PhotoMark::Shape(shape)));
        button->setIconSize({28, 28});
        button->setFixedSize(44, 44);
        form.adopt(buttons[shape].id, button).tip(buttons[shape].name);
        shapes->addButton(button, shape);
        places->addWidget(button, shape / perRow, shape % perRow);
    }
    connect(shapes, &QButtonGroup::idClicked, this, &FotoEditDlg::showState);
    return square;
}

std::optional<PhotoMark> FotoEditDlg::chosenMark() const
{
    if (!shapes->checkedButton())
        return {};
    return PhotoMark{PhotoMark::Shape(shapes->checkedId()), PhotoMark::Size(markStyle.size),
                     markStyle.transparent != 0};
}

void FotoEditDlg::stampAt(const QPoint &point)
{
    photo.add(*chosenMark(), point);
    shapes->setExclusive(false); // or it wouldn't let go of its choice
    shapes->checkedButton()->setChecked(false);
    shapes->setExclusive(true);
    showState();
}

void FotoEditDlg::OnDataChanged(int)
{
    showState();
}

void FotoEditDlg::showState()
{
    canvas->showPicture(photo.picture(), chosenMark());
    form[removeButton].setVisible(photo.hasMarks());
}

void editPhotoMarks(PhotoAlbum &album, int index, QWidget *parent)
{
    MarkedPhoto photo(album.photo(index), album.place.folder);
    if (photo.picture().isNull())
        return;
    FotoEditDlg(photo, parent).exec();
    photo.save();
    if (album.photo(index).mark_fname != photo.savedCopy())
        album.setMarkedCopy(index, photo.savedCopy());
}
