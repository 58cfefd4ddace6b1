namespace Korval.MiniGames;

/// <summary>Changes a part of a game window while the window is small, because it lies over a card table.</summary>
public abstract class SmallWindowChange : Component
{
    internal abstract void Apply(bool isSmall);
}

/// <summary>Enlarges a part that would otherwise be unreadable. There must be free space around the part.</summary>
public sealed class SmallWindowZoom : SmallWindowChange
{
    public required float Factor { get; init; }

    internal override void Apply(bool isSmall) => Node.Zoom = isSmall ? Factor : 1;
}

/// <summary>Enlarges a part together with the areas in which its buttons take clicks. There must be free space around the part.</summary>
public sealed class EnlargedInSmallWindow : SmallWindowChange
{
    public required float Factor { get; init; }

    internal override void Apply(bool isSmall) => Node.Scale = new(isSmall ? Factor : 1);
}

/// <summary>Hides a part that does not fit.</summary>
public sealed class HiddenInSmallWindow : SmallWindowChange
{
    internal override void Apply(bool isSmall) => Node.Transparency = isSmall ? 1 : 0;
}

/// <summary>Moves a part up, into the space of a hidden part.</summary>
public sealed class RaisedInSmallWindow : SmallWindowChange
{
    public required float Distance { get; init; }

    internal override void Apply(bool isSmall) => Node.DrawOffset = new(0, isSmall ? Distance : 0);
}
