using Korval.Engine;
using Korval.Games.Fruits;
using Korval.Games.War;
using Korval.Net;

namespace Korval.Screens;

/// <summary>The fruit slot and the one-line slot, with turns that are played for them.</summary>
internal static class SmallSlotsGallery
{
    private sealed record Slot(string Name, string Key, string Start, Box Area)
    {
        public string Window => $"Windows/{Key}/window/";
    }

    private static readonly Slot
        fruits = new("fruits", FruitsGame.Info.Id, "KEOHOLO.START", Box.On(353, 90, 1000, 764)),
        war = new("war", WarGame.Info.Id, "GUMMY.START", Box.On(473, 221, 760, 494));

    private static readonly Action<OutgoingRequest>
        melon = Fruits("watermelon banana coconut orange watermelon durian pineapple mangosteen watermelon dragon-fruit orange banana coconut pineapple mangosteen", 240_000, "1-5-9"),
        twoLines = Fruits("banana orange coconut banana orange durian banana orange watermelon dragon-fruit orange banana coconut pineapple mangosteen", 50_000, "1-4-7", "2-5-8"),
        durians = Fruits("durian banana coconut orange durian coconut pineapple mangosteen durian dragon-fruit orange banana coconut pineapple mangosteen", 1_000_000, "1-5-9"),
        melons = Fruits("watermelon banana coconut orange watermelon durian pineapple mangosteen watermelon dragon-fruit orange banana coconut pineapple mangosteen", 12_845_300, "1-5-9"),
        twoElephants = War("a-a-d", 50_000, "0-1"), outer = War("b-e-b", 4_000, "0-2"), threeFlags = War("c-c-c", 500_000, "0-1-2"),
        threeElephants = War("a-a-a", 4_212_500, "0-1-2"), nothing = War("a-e-h", 0, "");

    private static Action<OutgoingRequest> Fruits(string names, int won, params string[] lines) => reply =>
    {
        string[] cells = names.Split(' ');
        reply.WriteInt(cells.Length);
        Array.ForEach(cells, fruit => reply.WriteString(fruit));
        reply.WriteInt(0).WriteInt(won).WriteInt(lines.Length);
        Array.ForEach(lines, line => reply.WriteString(line));
        reply.WriteBool(won == 1_000_000).WriteBool(won > 1_000_000);
    };

    private static Action<OutgoingRequest> War(string symbols, int won, string places) => reply =>
        reply.WriteString(symbols).WriteInt(won).WriteString(places).WriteBool(won == 500_000).WriteBool(won > 500_000);

    public static readonly Entry[] Entries =
    [
        Open(fruits, "-start", melon, 0, press: ""),
        Open(fruits, "", melon, 4, bet: 2),
        Open(fruits, "-lines", twoLines, 4, bet: 2),
        Open(fruits, "-runs", melon, 0.9),
        Open(fruits, "-automatic", twoLines, 3.2, press: "automatic"),
        Open(fruits, "-bigwin", durians, 5, bet: 2),
        Open(fruits, "-jackpot", melons, 5, bet: 2),
        Open(fruits, "-guide", melon, 0.6, press: "guide button"),
        Open(fruits, "-best", melon, 0.6, press: "best wins button"),
        Open(fruits, "-table", twoLines, 4, atTable: true),
        new("fruits-no-stakes", static client =>
        {
            client.LogIn();
            client.Server.OnPlayerCommand("KEOHOLO.GET_INFO", static (player, _) => player.Reply("KEOHOLO.GET_INFO", static reply => reply.WriteByte(0)));
            client.Games.OpenWindow(fruits.Key);
            client.Host.Advance(1);
        }, Whole: true),
        Open(fruits, "-film-wins", twoLines, 1.75) with { Film = new(1.15, fruits.Area) },
        Open(fruits, "-film-tempts", durians, 1.75) with { Film = new(1.95, fruits.Area) },
        Open(war, "-start", twoElephants, 0, press: ""),
        Open(war, "", twoElephants, 4, bet: 2),
        Open(war, "-outer", outer, 4, bet: 1),
        Open(war, "-lost", nothing, 4, bet: 1),
        Open(war, "-bigwin", threeFlags, 5, bet: 2),
        Open(war, "-jackpot", threeElephants, 5, bet: 2),
        Open(war, "-guide", nothing, 0.6, press: "guide button"),
        Open(war, "-table", twoElephants, 4, atTable: true),
        Open(war, "-table-guide", nothing, 0.6, press: "guide button", atTable: true),
        Open(war, "-film-wins", twoElephants, 2.5) with { Film = new(0.95, war.Area) },
    ];

    private static Entry Open(Slot slot, string state, Action<OutgoingRequest> turn, double seconds, int bet = 0, string press = "spin", bool atTable = false) => new(slot.Name + state, client =>
    {
        client.LogIn();
        client.Server.OnPlayerCommand(slot.Start, (player, _) => player.Reply(slot.Start, turn));
        if (atTable)
        {
            client.Host.Click("shelf/tlmn");
            client.Host.Advance(2);
            client.Host.Click("quick");
            client.Host.Advance(9);
        }

        client.Games.OpenWindow(slot.Key);
        client.Host.Advance(0.6);
        client.Host.Click($"{slot.Window}bets/tab{bet}");
        client.Host.Advance(0.3);
        if (press.Length > 0)
        {
            client.Host.Click(slot.Window + press);
        }

        client.Host.Advance(seconds);
    }, Whole: true);
}
