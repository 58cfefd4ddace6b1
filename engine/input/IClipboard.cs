namespace Korval.Engine;

public interface IClipboard
{
    string Text { get; set; }
}

internal sealed class OwnClipboard : IClipboard
{
    public string Text { get; set; } = "";
}
