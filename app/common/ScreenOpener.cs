namespace Korval.Common;

/// <summary>Screens that buttons all over the portal lead to.</summary>
public enum Door
{
    Profile, Recharge, Inbox, Settings,
    Exchange, GiftCode, FreeChips, Transfer, Events, TopPlayers,
    Chat, FirstGuide, LuckyWheel,
}

/// <summary>What lies behind the doors. A screen adds itself with one line; what has not been added is still to come.</summary>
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
