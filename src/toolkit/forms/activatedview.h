// What a view can be besides, to hear when the user comes to it and when he goes on: the pages of a TabView, and
// whatever is shown as a document. Forms and tabs are such views.
#pragma once

class QWidget;

class ActivatedView {
public:
    virtual ~ActivatedView() = default;

    // The user came to this view, or goes on to another one, which is the time to save.
    virtual void OnActivateView(bool /*active*/) {}
    // What gets the keyboard on a tab that is shown for the first time, where that isn't the topmost control.
    virtual QWidget *startingInput() const { return nullptr; }
};
