namespace Korval.Common;

/// <summary>Screens that can be opened from many places of the portal.</summary>
public enum Door
{
    Profile, Recharge, Inbox, Settings,
    Exchange, GiftCode, FreeChips, Transfer, Events, TopPlayers,
    Chat, FirstGuide, LuckyWheel,
}

/// <summary>
/// Opens the screen for a <see cref="Door"/>. Each screen adds itself with one line. If a screen is missing, the
/// player sees a "coming soon" message.
/// </summary>
public sealed class ScreenOpener(Host host)
{
    private readonly Dictionary<Door, Action> openActions = [];

    public void Add(Door screen, Action open) => openActions[screen] = open;
    public bool Has(Door screen) => openActions.ContainsKey(screen);

    public void Open(Door screen)
    {
        if (openActions.TryGetValue(screen, out Action? open))
        {
            open();
        }
        else
        {
            host.Get<AppUtil>().ShowMessage("Sắp ra mắt");
        }
    }
}
