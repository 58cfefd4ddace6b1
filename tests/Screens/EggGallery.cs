/*
 * Prepares pictures and films of the egg game in the full client. CreateEntry logs in, scripts the
 * server's answer to the start command, sits down at a card table if asked, opens the game window,
 * and then hovers over or clicks one node. The wait that follows picks the moment for the picture
 * or the start of the film.
 */
using Korval.Games.Eggs;

namespace Korval.Screens;

/// <summary>The mini game in which the player breaks an egg. Each entry sets the prize.</summary>
internal static class EggGallery
{
    private const string WindowPath = "Windows/daptrung/window/";

    /// <summary>
    /// A film begins when the entry's wait is over: "film-eggs" starts right at the click and runs
    /// 2.35 s, while "film-eggs-new" starts 3.5 s after it.
    /// </summary>
    public static readonly GalleryEntry[] Entries =
    [
        CreateEntry("eggs", 0, hoversOnly: true),
        CreateEntry("eggs-cracked", 0.9),
        CreateEntry("eggs-opened", 3.2),
        CreateEntry("eggs-jackpot", 4, winAmount: 3_642_518),
        CreateEntry("eggs-guide", 0.5, clickPath: "guide button"),
        CreateEntry("eggs-table", 3.2, isAtCardTable: true),
        CreateEntry("film-eggs", 0) with { Film = new(2.35, Engine.Box.OnCanvas(203, 140, 1300, 680)) },
        CreateEntry("film-eggs-new", 3.5) with { Film = new(0.55, Engine.Box.OnCanvas(203, 140, 1300, 680)) },
    ];

    private static GalleryEntry CreateEntry(string name, double waitSeconds, int winAmount = 500_000, bool hoversOnly = false, string clickPath = "egg2/shell", bool isAtCardTable = false) => new(name, client =>
    {
        client.LogIn();
        client.Server.OnPlayerCommand("EGGY.START", (player, _) =>
        {
            // Pays the prize on the server too, so that the player's balance agrees with the
            // amount in the reply.
            client.Server.Cashier.Pay(player.Player, winAmount);
            // The flag after the amount is true only above 1,000,000: the default prize of 500,000
            // sends false, the 3,642,518 of "eggs-jackpot" sends true. The rows of the list follow
            // the same rule.
            player.Reply("EGGY.START", reply => reply.WriteInt(winAmount).WriteBool(winAmount > 1_000_000)
                .WriteList([1_000, 5_000, 20_000, 400, 3_642_518], static (row, gold) => row.WriteInt(gold).WriteBool(gold > 1_000_000)).WriteLong(0).WriteByte(0));
        });
        if (isAtCardTable)
        {
            client.Host.Click("shelf/tlmn");
            client.Host.Advance(2);
            client.Host.Click("quick");
            client.Host.Advance(9);
        }

        client.Games.OpenWindow(EggGame.Info.Id);
        client.Host.Advance(0.6);
        if (hoversOnly)
        {
            client.Host.Engine.Input.Move(Kit.TestHost.GetCentre(client.Host.Find(WindowPath + clickPath)));
            client.Host.Advance(0.3);
        }
        else
        {
            client.Host.Click(WindowPath + clickPath);
        }

        client.Host.Advance(waitSeconds);
    }, UsesFullClient: true);
}
