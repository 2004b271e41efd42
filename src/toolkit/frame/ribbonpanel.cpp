#include "toolkit/frame/ribbonpanel.h"

#include "toolkit/forms/combobox.h"
#include "toolkit/forms/shown.h"
#include "toolkit/frame/commandids.h"
#include "toolkit/frame/ribbonbutton.h"
#include "toolkit/frame/ribbonmeasures.h"
#include "toolkit/look/look.h"

#include <QCheckBox>
#include <QEvent>
#include <QHBoxLayout>
#include <QLabel>
#include <QMenu>
#include <QPainter>
#include <QProgressBar>
#include <QScreen>
#include <QSlider>

static constexpr int margin = 6;
static constexpr int columnGap = 2;
static constexpr int captionMargin = 9;

// ---- the elements that are no buttons

// Calls the function now and whenever the action changes.
template <class Function> static void follow(CommandAction *action, QWidget *widget, Function function)
{
    QObject::connect(action, &QAction::changed, widget, function);
    function();
}

// Shows the state of its command, which may refuse a click.
class StateBox : public QCheckBox {
public:
    using QCheckBox::QCheckBox;

protected:
    void nextCheckState() override {}
};

static QWidget *createCheck(CommandAction *action, QWidget *parent)
{
    auto *box = new StateBox(parent);
    QObject::connect(box, &QCheckBox::clicked, action, &QAction::trigger);
    follow(action, box, [=] {
        box->setText(action->text());
        box->setToolTip(action->toolTip());
        box->setChecked(action->state().checked);
        box->setEnabled(action->isEnabled());
    });
    return box;
}

static QWidget *createCombo(const RibbonElement &element, CommandAction *action, QWidget *parent)
{
    auto *row = new QWidget(parent);
    auto *label = new QLabel(row);
    auto *box = new ComboBox(row);
    box->setFixedWidth(element.width);
    auto *layout = new QHBoxLayout(row);
    layout->setContentsMargins(margin, 0, margin, 0);
    layout->addWidget(label);
    layout->addWidget(box);
    QObject::connect(box, &QComboBox::activated, action, &CommandAction::choose);
    follow(action, box, [=] {
        const CommandState &state = action->state();
        label->setText(action->text());
        QStringList shown;
        for (int i = 0; i < box->count(); ++i)
            shown += box->itemText(i);
        if (shown != state.choices) {
            box->clear();
            box->addItems(state.choices);
        }
        box->setCurrentIndex(state.choices.isEmpty() ? -1 : state.value);
        // The box is often too narrow for its text.
        box->setToolTip(tipWithReason(plainTip(box->currentText()), state.enabled ? QString() : state.whyNot));
        box->setEnabled(action->isEnabled());
    });
    return row;
}

static QWidget *createSlider(const RibbonElement &element, CommandAction *action, QWidget *parent)
{
    auto *row = new QWidget(parent);
    auto *slider = new QSlider(element.tall ? Qt::Vertical : Qt::Horizontal, row);
    slider->setRange(element.minimum, element.maximum);
    slider->setFixedSize(element.tall ? QSize(ribbon::rowHeight, 3 * ribbon::rowHeight)
                                      : QSize(element.width, ribbon::rowHeight));
    auto *position = new QLabel(row);
    position->setMinimumWidth(position->fontMetrics().horizontalAdvance("−000"));
    auto *layout = new QHBoxLayout(row);
    layout->setContentsMargins(margin, 0, margin, 0);
    layout->addWidget(slider);
    layout->addWidget(position);
    QObject::connect(slider, &QSlider::valueChanged, position, [=](int value) { position->setNum(value); });
    QObject::connect(slider, &QSlider::valueChanged, action, &CommandAction::choose);
    follow(action, slider, [=] {
        const QSignalBlocker silent(slider);
        slider->setValue(action->state().value);
        position->setNum(slider->value());
        row->setEnabled(action->isEnabled());
    });
    return row;
}

static QWidget *createLabel(const RibbonElement &element, CommandAction *action, QWidget *parent)
{
    auto *label = new QLabel(parent);
    label->setMargin(0);
    label->setContentsMargins(margin, 0, margin, 0);
    label->setProperty("look", "label");
    follow(action, label, [=, tall = element.tall] {
        label->setText(tall ? twoLines(action->text(), label->fontMetrics()).join('\n') : action->text());
    });
    return label;
}

static QWidget *createProgress(const RibbonElement &element, CommandAction *action, QWidget *parent)
{
    auto *row = new QWidget(parent);
    auto *bar = new QProgressBar(row);
    bar->setFixedWidth(element.width);
    bar->setTextVisible(false);
    auto *layout = new QHBoxLayout(row);
    layout->setContentsMargins(margin, 0, margin, 0);
    layout->addWidget(bar);
    follow(action, bar, [=, maximum = element.maximum] {
        const int value = action->state().value;
        bar->setRange(0, value < 0 ? 0 : maximum);
        bar->setValue(value);
    });
    return row;
}

static QWidget *createElement(const RibbonElement &element, CommandAction *action, QWidget *parent)
{
    switch (element.kind) {
    case RibbonElement::Large:
    case RibbonElement::Small: return new RibbonButton(action, parent);
    case RibbonElement::Check: return createCheck(action, parent);
    case RibbonElement::Combo: return createCombo(element, action, parent);
    case RibbonElement::Slider: return createSlider(element, action, parent);
    case RibbonElement::Label: return createLabel(element, action, parent);
    case RibbonElement::Progress: return createProgress(element, action, parent);
    case RibbonElement::Column: break;
    }
    return nullptr;
}

// The widget of an element that takes the keyboard, if any.
static QWidget *inputOf(QWidget *widget)
{
    if (qobject_cast<QAbstractButton *>(widget))
        return widget;
    if (auto *box = widget->findChild<QComboBox *>())
        return box;
    return widget->findChild<QSlider *>();
}

// ---- the panel

bool RibbonPanel::Element::isShown() const
{
    // A bar without anybody who moves it would only puzzle.
    return action->state().visible && (description.kind != RibbonElement::Progress || action->isEnabled());
}

bool RibbonPanel::Element::isTall(Form form) const
{
    return description.tall || (description.kind == RibbonElement::Large && form == Full);
}

int RibbonPanel::Element::widthIn(Form form) const
{
    if (const auto *button = qobject_cast<const RibbonButton *>(widget))
        return button->widthIn(isTall(form) ? RibbonButton::Tall : RibbonButton::Row);
    const int width = widget->sizeHint().width();
    return description.kind == RibbonElement::Check ? width + 2 * margin : width;
}

RibbonPanel::RibbonPanel(const RibbonPanelText &description, WindowCommands &commands, QWidget *parent)
    : QWidget(parent)
    , content(new QWidget(this))
    , caption(new QLabel(description.text, content))
{
    caption->setProperty("look", "caption");
    caption->setAlignment(Qt::AlignCenter);
    if (description.id != NoCommand) {
        auto *action = commands.action(description.id);
        follow(action, caption, [=, this] { caption->setText(action->text()); });
    }
    for (const RibbonElement &element : description.elements) {
        if (element.kind == RibbonElement::Column) {
            elements.push_back({element});
            continue;
        }
        auto *action = commands.action(element.id);
        QWidget *widget = createElement(element, action, content);
        if (QWidget *input = inputOf(widget)) {
            input->setObjectName(commandNames[element.id]);
            input->setFocusPolicy(Qt::NoFocus);
        }
        connect(action, &QAction::changed, this, &QWidget::updateGeometry);
        if (qobject_cast<RibbonButton *>(widget))
            connect(action, &QAction::triggered, this, &RibbonPanel::commandChosen);
        if (action->menu())
            connect(action->menu(), &QMenu::triggered, this, &RibbonPanel::commandChosen);
        elements.push_back({element, action, widget});
    }
    const auto withIcon = std::find_if(elements.begin(), elements.end(), [](const Element &element) {
        return element.action && !element.action->icon().isNull();
    });
    opener = new RibbonButton(description.text, withIcon == elements.end() ? QIcon() : withIcon->action->icon(), this);
    opener->hide();
    connect(opener, &QToolButton::clicked, this, &RibbonPanel::open);
    content->installEventFilter(this);
}

std::vector<RibbonPanel::Column> RibbonPanel::columnsIn(Form form) const
{
    std::vector<Column> columns;
    bool hasRoom = false; // the last column takes another row
    for (const Element &element : elements) {
        if (!element.widget)
            hasRoom = false;
        else if (element.isShown()) {
            const bool tall = element.isTall(form);
            if (tall || !hasRoom)
                columns.emplace_back();
            columns.back().push_back(&element);
            hasRoom = !tall && columns.back().size() < 3;
        }
    }
    return columns;
}

RibbonPanel::Layout RibbonPanel::layoutIn(Form form) const
{
    Layout layout;
    const std::vector<Column> columns = columnsIn(form);
    std::size_t rows = 1;
    for (const Column &column : columns)
        rows = std::max(rows, column.size());
    const int firstRow = ribbon::topMargin + (3 - int(rows)) * ribbon::rowHeight / 2;
    int left = 0;
    for (const Column &column : columns) {
        int width = 0;
        for (const Element *element : column)
            width = std::max(width, element->widthIn(form));
        int top = firstRow;
        for (const Element *element : column) {
            const QRect place = element->isTall(form) ? QRect(left, ribbon::topMargin, width, 3 * ribbon::rowHeight)
                                                      : QRect(left, top, width, ribbon::rowHeight);
            const int indent = element->description.kind == RibbonElement::Check ? margin : 0;
            layout.places.push_back({element, place.adjusted(indent, 0, 0, 0)});
            top += ribbon::rowHeight;
        }
        left += width + columnGap;
    }

    const int captionWidth = caption->sizeHint().width() + 2 * captionMargin;
    layout.width = std::max(left - columnGap + 2 * margin, captionWidth);
    const int offset = (layout.width - left + columnGap) / 2;
    for (auto &place : layout.places)
        place.second.translate(offset, 0);
    return layout;
}

int RibbonPanel::widthIn(Form form) const
{
    // Without a caption nobody would know what the one button opens.
    if (form == Collapsed && opener->text().isEmpty())
        form = Compact;
    return form == Collapsed ? opener->widthIn(RibbonButton::Tall) + 2 * margin : layoutIn(form).width;
}

void RibbonPanel::setForm(Form form)
{
    shownForm = form;
    const Layout layout = layoutIn(form == Collapsed ? Full : form);
    for (const Element &element : elements)
        if (element.widget)
            element.widget->setVisible(element.isShown());
    for (const auto &[element, place] : layout.places) {
        if (auto *button = qobject_cast<RibbonButton *>(element->widget))
            button->setForm(element->isTall(form == Collapsed ? Full : form) ? RibbonButton::Tall : RibbonButton::Row);
        element->widget->setGeometry(place);
    }
    caption->setGeometry(0, ribbon::panelHeight - ribbon::captionHeight, layout.width, ribbon::captionHeight);
    content->resize(layout.width, ribbon::panelHeight);
    opener->setGeometry(margin, ribbon::topMargin, opener->widthIn(RibbonButton::Tall), 3 * ribbon::rowHeight);
    opener->setVisible(form == Collapsed);
    if (!popup)
        content->setVisible(form != Collapsed);
}

QList<QWidget *> RibbonPanel::stops() const
{
    if (shownForm == Collapsed && !popup)
        return {opener};
    QList<QWidget *> stops;
    for (const Element &element : elements)
        if (element.widget && element.isShown())
            if (QWidget *input = inputOf(element.widget); input && input->isEnabled())
                stops += input;
    return stops;
}

void RibbonPanel::open()
{
    popup = new QWidget(this, Qt::Popup);
    popup->setAttribute(Qt::WA_DeleteOnClose);
    popup->setProperty("look", "popup");
    popup->setAttribute(Qt::WA_StyledBackground);
    content->setParent(popup);
    content->move(1, 1);
    content->show();
    popup->setFixedSize(content->size() + QSize(2, 2));
    const QRect screen = this->screen()->availableGeometry();
    const QPoint below = mapToGlobal(QPoint(0, height()));
    popup->move(std::max(screen.left(), std::min(below.x(), screen.right() - popup->width())), below.y());
    popup->installEventFilter(this);
    connect(this, &RibbonPanel::commandChosen, popup, &QWidget::close);
    popup->show();
}

void RibbonPanel::takeBack()
{
    popup = nullptr;
    // The button never heard that the mouse has left it.
    opener->setAttribute(Qt::WA_UnderMouse, false);
    opener->update();
    content->setParent(this);
    content->move(0, 0);
    content->setVisible(shownForm != Collapsed);
}

bool RibbonPanel::eventFilter(QObject *object, QEvent *event)
{
    if (object == content && event->type() == QEvent::LayoutRequest)
        updateGeometry();
    if (object == popup && event->type() == QEvent::Close)
        takeBack();
    return QWidget::eventFilter(object, event);
}

void RibbonPanel::paintEvent(QPaintEvent *)
{
    QPainter painter(this);
    painter.fillRect(width() - 1, ribbon::topMargin, 1, height() - 2 * ribbon::topMargin,
                     look::colour(look::Colour::Line));
}
