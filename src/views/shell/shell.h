// What a subsystem may ask of the main window. Each has one function in its own folder of views, which the application
// calls once, and there it adds its views, commands, receivers of notices and steps:
//
//     void installAccess(Shell &shell)
//     {
//         shell.documents().add({.name = "Pristup", .icon = "access", .create = Pristup_View::create});
//         shell.commands().on(ID_NEM_PR_ADD, [&shell] { addRoute(shell); }, shell.withValuation());
//         notices::receive(Notice::OpenProtocol, &shell, [&shell](const ProtocolNotice &data) { ... });
//         valuationSteps().closing.add(300, "routes", forgetRoutes);
//     }
//
// What must live on is made a child of the shell.
#pragma once

#include "foundation/steps.h"
#include "toolkit/frame/documents.h"
#include "toolkit/frame/framewindow.h"

// What the main window is used for at the moment.
enum class FrameMode {
    Starting = 0,    // or ending
    NoValuation = 2, // none is open
    Valuation = 3,
};

class Shell : public QObject {
    Q_OBJECT

public:
    // Lives as long as the window.
    explicit Shell(FrameWindow &window);

    // The main window: for its ribbon and title, and as the parent of dialogs.
    FrameWindow &window() const { return frame; }
    Documents &documents() const { return frame.documents(); }
    Commands &commands() const { return documents().commands(); }

    // ---- the mode

    FrameMode mode() const { return current; }
    bool hasValuation() const { return current == FrameMode::Valuation; }
    // Shows the panes that belong to the mode, and tells everybody.
    void SetMode(FrameMode mode);
    // The states of commands that need an open valuation, or none.
    CommandUpdate withValuation() const;
    // Of one that needs more than that, with the reason why it is disabled in the others.
    CommandUpdate withValuation(std::function<bool()> condition, const QString &whyNot) const;
    CommandUpdate withoutValuation() const;
    // A command that opens the one view of a kind.
    void addViewCommand(CommandId command, const QString &kind, CommandUpdate update);
    // A view of the open valuation that is made without arguments, and the command that opens it.
    template <class View>
    void addValuationView(CommandId command, const QString &title, const QString &icon,
                          std::vector<AnyNotice> refreshOn = {})
    {
        documents().add({.name = View::kind,
                         .title = title,
                         .icon = icon,
                         .create = [](const QString &) { return new View; },
                         .refreshOn = std::move(refreshOn)});
        addViewCommand(command, View::kind, withValuation());
    }

    // ---- panes; they are there while a valuation is open

    // The layout is remembered by the name.
    void addPane(const char *name, const QString &title, Qt::DockWidgetArea area, QWidget *content);
    // Opens a pane that the user has closed. One that lies behind another stays there.
    void showPane(QWidget &content) const;

    // ---- the program's start and end

    struct ProgramSteps {
        // The folders and the services are known: 100 settings, 200 the window, 300 what the user is shown first.
        Steps<> starting;
        // Afterwards, unless the user has yet to choose the folders: what works in them by itself.
        Steps<> startingWork;
        // Each may add to the question whether to end the program.
        Steps<QString &> askingToEnd;
        // Each may keep the program from ending by clearing the flag, and does nothing once it is cleared. The
        // valuation is closed at 100: whoever may refuse comes before.
        Steps<bool &> leaving;
        Steps<> ending;
    } steps;

signals:
    void modeChanged();
    // The program shall end without the question whether to. What is open is saved as ever.
    void endRequested();

private:
    FrameWindow &frame;
    FrameMode current = FrameMode::Starting;
    QList<QDockWidget *> panes;
};
