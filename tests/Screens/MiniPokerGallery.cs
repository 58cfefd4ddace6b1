using Korval.Games.MiniPoker;

namespace Korval.Screens;

/// <summary>Mini poker with hands that are dealt for it.</summary>
internal static class MiniPokerGallery
{
    private const string Window = "Windows/minipoker/window/";
    private static readonly int[] threeJacks = [10, 49, 16, 36, 47], fullHouse = [0, 13, 26, 51, 38], royal = [12, 9, 11, 0, 10], nothing = [1, 20, 33, 44, 51];

    public static readonly Entry[] Entries =
    [
        Open("minipoker-start", nothing, "", 0, 0),
        Open("minipoker", threeJacks, "Sám cô", 30_000, 3.2, bet: 2),
        Open("minipoker-lost", nothing, "", 0, 3.2),
        Open("minipoker-runs", threeJacks, "Sám cô", 600, 0.9),
        Open("minipoker-automatic", threeJacks, "Sám cô", 600, 3, press: "automatic"),
        Open("minipoker-bigwin", fullHouse, "Cù lũ", 300_000, 6, bet: 2),
        Open("minipoker-jackpot", royal, "Thùng phá sảnh lớn", 12_845_300, 6, bet: 2),
        Open("minipoker-guide", nothing, "", 0, 0.5, press: "guide button"),
        Open("minipoker-history", nothing, "", 0, 0.5, press: "history button"),
        Film("film-minipoker-starts", threeJacks, 0, 0.75),
        Film("film-minipoker-stops", threeJacks, 0.9, 1.55),
        Film("film-minipoker-quick", threeJacks, 0, 0.95, quick: true),
        Film("film-minipoker-tempts", royal, 1.6, 1.95),
        Open("minipoker-table", threeJacks, "Sám cô", 600, 3, atTable: true),
    ];

    private static Entry Film(string name, int[] cards, double from, double seconds, bool quick = false) =>
        Open(name, cards, "Sám cô", 600, from, quick: quick) with { Film = new(seconds, Engine.Box.On(443, 180, 820, 590)) };

    private static Entry Open(string name, int[] cards, string text, int won, double seconds, int bet = 0, string press = "spin", bool quick = false, bool atTable = false) => new(name, client =>
    {
        client.LogIn();
        client.Server.OnPlayerCommand("MINIPOKER.START", (player, _) => player.Reply("MINIPOKER.START", reply => reply
            .WriteByteList(cards).WriteInt(0).WriteString(text).WriteBool(won > 1_000_000).WriteBool(won is > 100_000 and < 1_000_000).WriteInt(won).WriteLong(0)));
        if (atTable)
        {
            client.Host.Click("shelf/tlmn");
            client.Host.Advance(2);
            client.Host.Click("quick");
            client.Host.Advance(9);
        }

        client.Games.OpenWindow(MiniPokerGame.Info.Id);
        client.Host.Advance(0.6);
        client.Host.Click(Window + "bets/tab" + bet);
        if (quick)
        {
            client.Host.Click(Window + "quick");
        }

        client.Host.Advance(0.3);
        if (name != "minipoker-start")
        {
            client.Host.Click(Window + "" + press);
        }

        client.Host.Advance(seconds);
    }, Whole: true);
}
