using System.Text.RegularExpressions;

namespace Korval.Common;

/// <summary>Web addresses in a text, to be pressed.</summary>
public static partial class LinkedText
{
    /// <summary>Shows a text in which each web address opens the browser.</summary>
    public static void ShowTextWithLinks(this Label label, string text)
    {
        label.Text = AddLinkTags(text);
        label.LinkPressed = label.Host.OpenInBrowser;
    }

    /// <summary>Opens an address in the player's browser. Where that fails he is told the address.</summary>
    public static void OpenInBrowser(this Host host, string address)
    {
        if (!host.Get<Browser>().Open(CompleteAddress(address)))
        {
            host.Get<AppUtil>().ShowMessage("Không mở được trình duyệt. Địa chỉ của trang:\n" + Markup.Escape(address));
        }
    }

    /// <summary>Makes links of the addresses; a full stop behind one stays outside.</summary>
    public static string AddLinkTags(string text) => WebAddressRegex().Replace(text, "<color=#40A0FF><link=$0><i>$0</i></link></color>");

    /// <summary>An address as a browser takes it, also when it was written without its beginning.</summary>
    public static string CompleteAddress(string address) => address.StartsWith("www.", StringComparison.Ordinal) ? "https://" + address : address;

    // A tag right behind an address does not belong to it.
    [GeneratedRegex(@"\b(?:https?://|www\.)[^\s<>]+\b")]
    private static partial Regex WebAddressRegex();
}
