using System.Globalization;
using System.Text.RegularExpressions;

namespace Korval.Common;

/// <summary>Services for all screens: the connection, message boxes, avatars, and the formats of texts and amounts.</summary>
public sealed partial class AppUtil(Host host, ServerSettings settings)
{
    // The server accepts no other platform names, so the desktop client sends these, too.
    public const string PlatformTag = "KORVAL_ANDROID";
    public const string PlatformName = "android";

    public static string AppVersion { get; } = typeof(AppUtil).Assembly.GetName().Version?.ToString(3) ?? "1.0.0";

    public ServerSettings Settings => settings;
    public string versionBaseUrl => settings.GameDataUrl;
    public string bundleBaseUrl => settings.GameDataUrl;

    // ---- connection

    /// <summary>Whether the latest connection has not been lost yet. It may still be opening.</summary>
    public bool connectionActive { get; private set; }
    public RequestSender? requestSender { get; private set; }

    /// <summary>Creates a new request sender, which is not connected yet. The previous sender is disposed with all its handlers.</summary>
    public RequestSender InitRequestSender()
    {
        requestSender?.Dispose();
        requestSender = host.Add(new RequestSender(host, settings.CreateConnection, settings.Commands)
        {
            UnknownCommandRejected = _ => ShowMessage("Lỗi không xác định"),
        });
        requestSender.Socket.RequestRefused = new ServerErrorReply(host, this).ShowServerError;
        requestSender.Socket.ConnectionLost = OnConnectionLost;
        connectionActive = true;
        return requestSender;
    }

    private void OnConnectionLost()
    {
        connectionActive = false;
        if (host.TryGet<GameRegistry>()?.Table != null && host.Get<SessionData>() is { table: { } table } session)
        {
            session.LastDisconnectedTable = new(session.nickname, table.Game.ServerKey, table.BetIndex, table.Number, host.LocalTime);
        }

        ShowMessage("", disconnected: true);
    }

    /// <summary>
    /// Called when an order has failed. If the connection was lost, the failure is recorded, so that the
    /// player sees a message about the order after the next login.
    /// </summary>
    public void RecordUnconfirmedOrder()
    {
        if (requestSender is not { Socket.IsConnected: true })
        {
            host.Preferences.Set(GetUnconfirmedOrderKey(host.Get<SessionData>().userId), 1);
        }
    }

    /// <summary>
    /// Returns the key of the preference that records a lost order. The server may have carried out the order, so the
    /// player must check before ordering again.
    /// </summary>
    public static string GetUnconfirmedOrderKey(long playerId) => $"lostOrder{playerId}";

    // ---- messages

    private IAppPanels? Panels => host.TryGet<IAppPanels>();

    /// <summary>Shows a short message, usually an error, and hides the waiting overlay.</summary>
    /// <param name="disconnected">If true, shows the panel for a lost connection and ignores the text.</param>
    public void ShowMessage(string text, bool disconnected = false)
    {
        Panels?.showProcessing(false);
        if (disconnected)
        {
            Panels?.showDisconnectPanel(true);
        }
        else
        {
            Panels?.showError(text);
        }
    }

    public void ShowSuccess(string text) => Panels?.showError(text, isSuccess: true);

    public void ShowConfirm(string text, Action onConfirm, float minButtonTop = 0) => Panels?.ShowConfirm(text, onConfirm, minButtonTop);

    // ---- avatars

    /// <summary>Returns the name of a built-in avatar, such as "fake17".</summary>
    public static string AvatarImageName(long number) => "fake" + number.ToString(CultureInfo.InvariantCulture);

    // ---- texts

    /// <summary>Shortens a text to <paramref name="maxLength"/> characters, followed by "...".</summary>
    public static string TruncateText(string text, int maxLength) => maxLength < text.Length ? text[..maxLength] + "..." : text;

    /// <summary>
    /// Replaces line breaks in a player's text with spaces. Otherwise a player could fake a second message that seems
    /// to come from somebody else.
    /// </summary>
    public static string RemoveLineBreaks(string text) => text.Any(char.IsControl)
        ? string.Concat(text.Select(static character => char.IsControl(character) ? ' ' : character))
        : text;

    /// <summary>Removes the formatting tags from a text that the server sent.</summary>
    public static string StripRichText(string text) => TagRegex().Replace(text, "");

    [GeneratedRegex("<.*?>")]
    private static partial Regex TagRegex();

    // ---- amounts of money

    /// <summary>
    /// Inserts a "," between groups of three characters, counted from the right. A minus sign counts as a character: -500 becomes -,500.
    /// </summary>
    public static string FormatThousands(string digits) => MoneyFormat.GroupDigits(digits);
    public static string FormatThousands(long amount) => MoneyFormat.GroupDigits(amount.ToString(CultureInfo.InvariantCulture));

    /// <summary>Parses the result of <see cref="FormatThousands(string)"/>. Throws if the text is not a whole number.</summary>
    public static long ParseThousands(string text) => long.Parse(text.Replace(",", ""), NumberStyles.Integer, CultureInfo.InvariantCulture);

    /// <summary>Formats a number with "," between groups.</summary>
    /// <param name="plainBelowTen">If false, numbers below ten get a leading zero: 05.</param>
    public static string FormatGrouped(long value, bool plainBelowTen = true) =>
        value.ToString(plainBelowTen && value < 10 ? "0" : "0,0", CultureInfo.InvariantCulture);

    /// <summary>Rounds an amount and shortens it to 12K, 3M or 1B. Returns an empty text for 1,000 billion or more.</summary>
    public static string FormatShortMoney(float value, bool hasSpace = false) => MoneyFormat.Shorten(value, maxValue: 1e12f, hasSpace);

    /// <summary>Like <see cref="FormatShortMoney"/>, but returns an empty text for a billion or more.</summary>
    public static string FormatShortMoneyKM(float value, bool hasSpace = false) => MoneyFormat.Shorten(value, maxValue: 1e9f, hasSpace);

    /// <summary>Like <see cref="FormatShortMoneyKM"/>, but millions keep their decimals: 1.5M.</summary>
    public static string FormatShortMoneyFineM(float value, bool hasSpace = false) =>
        MoneyFormat.Shorten(value, maxValue: 1e9f, hasSpace, keepsDecimalsOfMillions: true);

    /// <summary>Shortens an amount only if no digit gets lost: 12K and 1.5M, but 1,500. Used for payments and prizes.</summary>
    public static string FormatExactMoney(long value, bool hasSpace = false) =>
        value % 1_000 == 0 && value < 1_000_000_000 ? FormatShortMoneyFineM(value, hasSpace) : FormatThousands(value);

    /// <summary>
    /// Formats an amount of 1,000 or more in thousands, with at least two digits: 01K, 2,500K. Returns an empty text for a billion or more.
    /// </summary>
    public static string FormatShortThousands(float value) => value is >= 1_000 and < 1_000_000_000
        ? MathF.Round(value / 1_000, MidpointRounding.AwayFromZero).ToString("0,0", CultureInfo.InvariantCulture) + "K"
        : FormatShortMoneyKM(value);
}
