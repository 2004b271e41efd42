// What the program's description file says of its commands and of their places in the ribbon.
#pragma once

#include <QHash>
#include <QKeySequence>
#include <QString>

#include <vector>

// toolkit/frame/commandids.h holds the ids that ribbon.xml names. Only who names one includes it, since it changes with
// each new command.
enum CommandId : int;
constexpr CommandId NoCommand{};

// A command as it is while nobody says otherwise.
struct CommandText {
    QString text;
    QString tip;  // what it does, for the tool tip
    QString icon; // a name that look::icon knows
    QKeySequence shortcut;
    std::vector<CommandId> items; // the commands of its menu
    bool filledMenu = false;      // its menu is filled each time it opens

    bool hasMenu() const { return filledMenu || !items.empty(); }
};

struct RibbonElement {
    enum Kind { Large, Small, Check, Combo, Slider, Label, Progress, Column };
    Kind kind = Small;
    CommandId id = NoCommand;
    int width = 0;
    int minimum = 0, maximum = 100;
    bool tall = false; // an upright slider, a label of two lines
};

struct RibbonPanelText {
    CommandId id = NoCommand; // none, or a command whose text is the panel's caption
    QString text;
    std::vector<RibbonElement> elements;
};

struct RibbonCategory {
    CommandId id = NoCommand;
    QString text;
    QString context; // set where the category belongs to a kind of view
    bool torn = false;
    std::vector<RibbonPanelText> panels;

    bool standsIn(bool tornWindow) const { return !context.isEmpty() || torn == tornWindow; }
};

struct CommandDescription {
    QHash<CommandId, CommandText> commands;
    std::vector<RibbonCategory> categories;
    std::vector<RibbonElement> corner; // beside the tabs of the main window

    // The program's own file; it is read once.
    static const CommandDescription &program();
    // Reads such a file. Text that isn't well-formed gives an empty description.
    static CommandDescription parse(const QByteArray &xml);
};
