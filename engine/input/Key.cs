namespace Korval.Engine;

/// <summary>
/// The keys that the program distinguishes. <see cref="Character"/> is any key that types a character; the keys after it do so too,
/// but are also used in shortcuts.
/// </summary>
public enum Key
{
    Other, Enter, Escape, Tab, Space, Left, Right, Up, Down, Home, End, PageUp, PageDown, Backspace, Delete,
    Character, A, C, V, X,
}

[Flags]
public enum KeyModifiers { None = 0, Shift = 1, Control = 2 }
