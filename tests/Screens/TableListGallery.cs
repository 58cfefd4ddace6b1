/*
 * Shows the list of card tables, the panel that creates a table, and questions in message boxes.
 * The list entries build their scene directly, with a chosen game and balance, while the questions
 * need the complete client and reach the list by clicks. Changes to the server's behaviour are
 * made before the list opens, because the list asks for its data as it loads.
 */
using Korval.CardTable.List;
using Korval.Common;
using Korval.Kit;
using Korval.Practice;

namespace Korval.Screens;

internal static class TableListGallery
{
    public static readonly GalleryEntry[] Entries =
    [
        new("table-list", client => OpenTableList(client, "1")),
        new("table-list-poor", client => OpenTableList(client, "xocdia", gold: 14_250)),
        new("table-list-broke", client => OpenTableList(client, "1", gold: 90)),
        new("table-list-searching", client =>
        {
            client.Server.OnPlayerCommand("LIST_ZONE_TABLE", static (_, _) => { }); // the server does not reply, so the client continues to search for a table
            OpenTableList(client, "1");
            client.Host.Click("bet5");
            client.Host.Advance(0.3);
        }),
        new("table-list-failed", client =>
        {
            client.Server.Options.ShouldRefuseCommand = static command => command == "LIST_BET_AMT";
            OpenTableList(client, "1");
        }),
        new("create-table", client => OpenCreateTablePanel(client, "1")),
        new("create-table-maximum", client => OpenCreateTablePanel(client, "poker")),
        new("create-table-dealer", client => OpenCreateTablePanel(client, "xocdia")),
        new("create-table-bet", client => OpenCreateTablePanel(client, "0", gold: 2_900)),
        new("invite", client => ShowQuestion(client, () => client.Session.InvitationReceived.Raise(new("haiau", 1, 17, "", 4))), UsesFullClient: true),
        new("table-list-no-gold", client => ShowQuestion(client, () => client.Host.Engine.Get<IAppPanels>().OfferRecharge()), UsesFullClient: true),
    ];

    /// <summary>
    /// The account must exist before LogIn, and the game, balance and screens must be ready before
    /// the scene loads. The serverKey selects the game whose tables are listed, and gold decides
    /// which stakes the player can afford.
    /// </summary>
    private static void OpenTableList(TestClient client, string serverKey, long gold = 1_234_567)
    {
        Account account = client.Server.Accounts.Create("maytrang", "matkhau1");
        account.Gold = gold;
        client.LogIn();
        client.Session.UpdateBalance("chip", account.Gold = gold); // at the login, players without Gold receive new play money, so the balance is set again
        (client.Session.displayName, client.Session.manBalance, client.Session.avatarSprite) = ("Mây Trắng", 12_400, "avatars/monkey");
        // Names the game for the list, which is why it is set before Load.
        client.Session.table = new(PlaceholderGames.GetCardGame(serverKey));
        PlaceholderGames.AddAll(client.Host.Engine);
        client.Panels.ChatTicker = ["Hải Âu: tối nay ai chơi Tiến Lên không?", "Trống Choai: bàn 10K còn một ghế, vào nhanh nào", "Hạ Vy: chúc cả nhà may mắn!"];
        TableListScreens.Add(client.Host.Engine);
        client.Host.Engine.Scenes.Load(SceneNames.TableList);
        client.Host.Advance(1.5);
    }

    /// <summary>
    /// Builds on the open list, so the same key and balance apply to the panel.
    /// </summary>
    private static void OpenCreateTablePanel(TestClient client, string serverKey, long gold = 1_234_567)
    {
        OpenTableList(client, serverKey, gold);
        client.Host.Click("bottom/create");
        client.Host.Advance(1);
    }

    // The questions appear in message boxes, which only the complete client has.
    private static void ShowQuestion(TestClient client, Action openQuestion)
    {
        // Gives the account its Gold before the login. The question is opened two seconds after
        // the click on the shelf, so it appears over a table list that has had time to load.
        client.Server.Accounts.Create("maytrang", "matkhau1").Gold = 1_234_567;
        client.LogIn();
        client.Host.Advance(2);
        client.Host.Click("shelf/tlmn");
        client.Host.Advance(2);
        openQuestion();
        client.Host.Advance(0.5);
    }
}
