namespace Korval.Engine;

public enum Key { Other, Enter, Escape, Tab, Space, Left, Right, Up, Down, Home, End, PageUp, PageDown, Backspace, Delete, A, C, V, X, Z }

[Flags]
public enum KeyModifiers { None = 0, Shift = 1, Control = 2 }
