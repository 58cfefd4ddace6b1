using System.Text.RegularExpressions;

namespace Korval.Common;

/// <summary>Turns the web addresses in a text into links.</summary>
public static partial class LinkedText
{
    /// <summary>Shows a text. A click on a web address in it opens the browser.</summary>
    public static void ShowTextWithLinks(this Label label, string text)
    {
        label.Text = AddLinkTags(text);
        label.LinkPressed = label.Host.OpenInBrowser;
    }

    /// <summary>Opens an address in the player's browser. If that fails, shows the address in a message.</summary>
    public static void OpenInBrowser(this Host host, string address)
    {
        if (!host.Get<Browser>().Open(AddMissingScheme(address)))
        {
            host.Get<AppUtil>().ShowMessage("Không mở được trình duyệt. Địa chỉ của trang:\n" + Markup.Escape(address));
        }
    }

    /// <summary>Adds link tags around the web addresses. A full stop after an address is not part of the link.</summary>
    public static string AddLinkTags(string text) => WebAddressRegex().Replace(text, "<color=#40A0FF><link=$0><i>$0</i></link></color>");

    /// <summary>Adds "https://" to an address that begins with "www.".</summary>
    public static string AddMissingScheme(string address) =>
        address.StartsWith("www.", StringComparison.Ordinal) ? "https://" + address : address;

    // The address ends before a "<", where a tag begins.
    [GeneratedRegex(@"\b(?:https?://|www\.)[^\s<>]+\b")]
    private static partial Regex WebAddressRegex();
}
