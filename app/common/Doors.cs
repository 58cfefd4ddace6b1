namespace Korval.Common;

/// <summary>Screens that buttons all over the portal lead to.</summary>
public enum Door
{
    Profile, Recharge, Inbox, Settings,
    Exchange, GiftCode, FreeChips, Transfer, Events, TopPlayers,
    Chat, FirstGuide, LuckyWheel,
}

/// <summary>What lies behind the doors. A screen adds itself with one line; what has not been added is still to come.</summary>
public sealed class Doors(Host host)
{
    private readonly Dictionary<Door, Action> doors = [];

    public void Add(Door door, Action open) => doors[door] = open;
    public bool Has(Door door) => doors.ContainsKey(door);

    public void Open(Door door)
    {
        if (doors.TryGetValue(door, out Action? open))
        {
            open();
        }
        else
        {
            host.Get<AppUtil>().ShowMessage("Sắp ra mắt");
        }
    }
}
