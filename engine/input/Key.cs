namespace Korval.Engine;

/// <summary>From <see cref="Letter"/> on they write one; those with a name do something in a text, too.</summary>
public enum Key { Other, Enter, Escape, Tab, Space, Left, Right, Up, Down, Home, End, PageUp, PageDown, Backspace, Delete, Letter, A, C, V, X, Z }

[Flags]
public enum KeyModifiers { None = 0, Shift = 1, Control = 2 }
