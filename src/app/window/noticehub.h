// Where what one view tells becomes what others do: selections, and changes that several windows show.
#pragma once

class CMainFrame;
class CPropertiesWnd;
class LVView;

void connectNotices(CMainFrame &frame, LVView &properties, CPropertiesWnd &inspector);
