namespace Korval.Engine;

public sealed record WindowOptions
{
    public const int MinWidth = 640, MinHeight = 360, MaxSideLength = 16384;

    public string Title { get; init; } = "Korval";
    public int Width { get; init; } = 1280;
    public int Height { get; init; } = 720;
    public bool FullScreen { get; init; }

    /// <summary>True draws in memory, false uses OpenGL even if its driver is slow, and null selects the faster one.</summary>
    public bool? Software { get; init; }
    public bool Sound { get; init; } = true;
    public string? Icon { get; init; }

    /// <summary>The maximum number of frames per second; 0 uses the refresh rate of the display.</summary>
    public int FrameRate { get; init; }

    /// <summary>Saves a picture of the window to this file after <see cref="PictureAfter"/> seconds, and then closes the window.</summary>
    public string? PictureFile { get; init; }
    public double PictureAfter { get; init; } = 3;
}

/// <summary>Thrown if no window can be opened. The message tells the player why.</summary>
public sealed class NoWindowException(string message) : Exception(message);
