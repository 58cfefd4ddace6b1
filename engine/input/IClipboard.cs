namespace Korval.Engine;

public interface IClipboard
{
    string Text { get; set; }
}

/// <summary>A clipboard that is not shared with other programs, for use without a window.</summary>
internal sealed class MemoryClipboard : IClipboard
{
    public string Text { get; set; } = "";
}
