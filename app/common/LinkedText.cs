using System.Text.RegularExpressions;
using Korval.Engine;

namespace Korval.Common;

/// <summary>Web addresses in a text, to be pressed.</summary>
public static partial class LinkedText
{
    /// <summary>Shows a text whose web addresses open in the browser.</summary>
    public static void ShowLinked(this Label label, string text)
    {
        label.Text = Mark(text);
        label.LinkPressed = address => Open(label.Host, address);
    }

    /// <summary>Makes each address a link; a full stop behind it stays outside.</summary>
    public static string Mark(string text) => Address().Replace(text, "<#FFC63D><link=$0>$0</link></color>");

    /// <summary>Opens an address in the browser, also one that is written without its "https://".</summary>
    public static void Open(Host host, string address) =>
        host.Get<Outside>().Open(address.StartsWith("www.", StringComparison.Ordinal) ? "https://" + address : address);

    [GeneratedRegex(@"\b(?:https?://|www\.)[^\s<>]+\b")]
    private static partial Regex Address();
}
