/*
 * Checks how windows, messages, keyboard focus and drawing order work together while the player
 * sits at a card table. The constructor logs in, picks the game and joins a table with the quick
 * button, and xUnit repeats this for each test because it creates a new instance every time. The
 * tests then open further windows, send events from the server's session or break the connection,
 * and let time pass with Advance or AdvanceUntil before they look at nodes, texts or pixels.
 */
using System.Numerics;
using Korval.Common;
using Korval.Games.TienLen;
using Korval.Look;
using Korval.Practice;
using SkiaSharp;

namespace Korval.Tests.Boot;

/// <summary>Tests with a player at a card table who also has other windows open.</summary>
public sealed class WindowsAtTableTests : IDisposable
{
    private readonly TestClient client = TestClient.CreateFullClient();

    public WindowsAtTableTests()
    {
        client.LogIn();
        client.Session.table = new(TienLenGame.Info);
        Host.Engine.Scenes.Load("TableList");
        // The button may not exist yet in the first frames; the comparison with true treats that
        // null as not ready.
        Host.AdvanceUntil(() => Host.Root.Find("TableList/quick")?.Get<Button>().AcceptsInput == true, conditionDescription: "the bets");
        Host.Click("TableList/quick");
        Host.AdvanceUntil(() => client.Games.Table != null, conditionDescription: "a table");
        // Gives the table a second to settle, so that the tests do not begin in the middle of a
        // scene change.
        Host.Advance(1);
    }

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;
    private string MessageText => Host.Find("message/text").Get<Label>().PlainText;

    [Fact]
    public void The_reason_for_removing_the_player_is_shown_before_later_messages()
    {
        Host.Engine.Get<IChat>().openChatBox(ChatChannel.Table);
        Host.Engine.Input.TypeText("chào cả bàn");
        Host.PressKey(Key.Enter);
        Host.Advance(0.3);
        // EndsWith allows the chat line to begin with something else, such as the name of the
        // sender.
        Assert.Contains(Host.Find("Windows/chat").FindAll<Label>(), static label => label.PlainText.EndsWith("chào cả bàn", StringComparison.Ordinal));

        // From here the text goes to another channel. It is typed in two halves, before and after
        // the change of scene, to show that neither the text nor the focus is lost.
        Host.Engine.Get<IChat>().openChatBox(ChatChannel.General);
        Host.Engine.Input.TypeText("tối nay ");
        Session server = client.Connection!.Session!;
        server.SendEvent("KICK_PLAYER", static message => message.WriteByte(2).WriteString("Chủ bàn mời bạn ra."));
        Host.AdvanceUntil(() => Host.Engine.Scenes.CurrentName == "TableList", conditionDescription: "the list");
        Host.Engine.Input.TypeText("ai chơi?");
        Host.Advance(0.1);
        // Both alerts arrive while the reason for the removal is on display. That reason has to
        // stay until the player dismisses it, and the box that follows must show the newer alert.
        server.SendEvent("ALERT", static message => message.WriteString("Một tin khác"));
        server.SendEvent("ALERT", static message => message.WriteString("Tin mới nhất"));
        Host.Advance(1);
        Assert.Equal(("Chủ bàn mời bạn ra.", "tối nay ai chơi?"), (MessageText, Host.Find("Windows/chat/input").Get<TextField>().Text));
        Host.Click("message/act");
        Host.Advance(0.5);
        Assert.Equal("Tin mới nhất", MessageText);
    }

    [Fact]
    public void An_unfinished_chat_message_is_kept_when_the_player_is_removed_from_the_table()
    {
        const string AlertText = "Máy chủ sẽ bảo trì lúc 23 giờ hôm nay.\nCảm ơn bạn!";
        Host.Engine.Get<IChat>().openChatBox(ChatChannel.Table);
        Host.Engine.Input.TypeText("tối nay ");
        Host.RunFrame();
        Session server = client.Connection!.Session!;
        server.SendEvent("KICK_PLAYER", static message => message.WriteByte(2).WriteString("Chủ bàn mời bạn ra."));
        // Sent directly after the removal, before the scene has changed, so the alert has to wait
        // behind the reason and survive the change.
        server.SendEvent("ALERT", static message => message.WriteString(AlertText));
        Host.AdvanceUntil(() => Host.Engine.Scenes.CurrentName == "TableList", conditionDescription: "the list");
        Host.Advance(1);
        // Typed while the message box is open: the characters must still reach the chat field.
        Host.Engine.Input.TypeText("ai chơi?");
        Host.RunFrame();
        Assert.Equal(("Chủ bàn mời bạn ra.", "tối nay ai chơi?"), (MessageText, Host.Find("Windows/chat/input").Get<TextField>().Text));
        Host.Click("message/act");
        Host.Advance(0.5);
        Assert.Equal(AlertText, MessageText);
        Host.Click("message/act");
        Host.Advance(0.5);

        // The player typed the text for the table, so the first Enter must not send it to everybody.
        TextField field = Host.Find("Windows/chat/input").Get<TextField>();
        // Sets the focus directly, so the result does not depend on where closing the two message
        // boxes has left it.
        Host.Engine.Input.SetFocus(field);
        Host.PressKey(Key.Enter);
        // The first Enter leaves the text in the field, and the second one sends it and empties
        // the field.
        Assert.Equal("tối nay ai chơi?", field.Text);
        Host.PressKey(Key.Enter);
        Assert.Equal("", field.Text);
    }

    [Fact]
    public void The_Enter_key_reconnects_the_client_unless_the_player_is_typing()
    {
        Host.Engine.Get<IChat>().openChatBox(ChatChannel.General);
        Host.Engine.Input.TypeText("ai chơi?");
        client.BreakConnection();
        Host.AdvanceUntil(() => Host.Find("disconnected").Active, conditionDescription: "the message about the disconnection");
        Host.Advance(0.5);
        // This character counts as typing, so the Enter right after it must not press the button
        // of the message about the disconnection.
        Host.Engine.Input.TypeText("!");
        Host.PressKey(Key.Enter);
        Host.Advance(0.2);
        // The session still counts as logged in while the message is open. The value turns false
        // when Enter starts a new connection, so it shows here that nothing was triggered.
        Assert.True(client.Session.loggedIn);
        // After a second without typing, the same key is meant for the message box.
        Host.Advance(1);
        Host.PressKey(Key.Enter);
        Host.Advance(0.2);
        Assert.False(client.Session.loggedIn);
    }

    [Fact]
    public void The_recharge_screen_stays_open_until_the_player_enters_another_table()
    {
        Host.Engine.Get<ScreenOpener>().Open(Door.Recharge);
        Host.Advance(1);
        Node page = Host.Find("Windows/recharge");
        TextField serial = page.Get<TextField>("card form/serial");
        Host.EnterText("card form/serial", "123");
        Session server = client.Connection!.Session!;
        // Looked up before the player leaves, because the path of its game is needed afterwards.
        Korval.Practice.CardTable table = client.Server.TableManager.TableOf(server)!;
        // The server side removes the player first, so that its state agrees with the event that
        // the client is about to receive.
        client.Server.TableManager.HostOf(server)!.Leave(server);
        server.LocationPath = table.Settings.GamePath;
        server.SendEvent("KICK_PLAYER", static message => message.WriteByte(2).WriteString("Chủ bàn mời bạn ra."));
        Host.AdvanceUntil(() => Host.Engine.Scenes.CurrentName == "TableList", conditionDescription: "the list");
        // Typed without another click: the focus must have stayed in the serial field through the
        // change of scene.
        Host.Engine.Input.TypeText("45");
        Host.Advance(1);
        Assert.Equal(("12345", true), (serial.Text, page.Get<Pane>().IsOpen));

        Host.Click("message/act");
        Host.Advance(0.5);
        Host.Click("card form/serial");
        Host.Engine.Input.TypeText("6");
        Host.AdvanceUntil(() => Host.Find("confirm dialog").Active, 90, "an invitation");
        Host.Advance(1);
        Host.Engine.Input.TypeText("7");
        // Enter while the player is typing must not accept the invitation, or the scene would no
        // longer be TableList.
        Host.PressKey(Key.Enter);
        Host.Advance(1);
        Assert.Equal(("1234567", "TableList"), (serial.Text, Host.Engine.Scenes.CurrentName));
        // A deliberate click does accept it, and joining the table then destroys the recharge
        // page.
        Host.Click("confirm dialog/act");
        Host.AdvanceUntil(() => client.Games.Table != null, conditionDescription: "the table");
        Host.Advance(1);
        Assert.True(page.Destroyed);
    }

    [Fact]
    public void Typed_digits_go_to_the_bet_keypad_until_the_player_clicks_outside_the_game()
    {
        client.Games.OpenWindow("taixiu");
        Node window = Host.Find("Windows/taixiu/window"), amount = window.Find("keypad/amount")!;
        Host.AdvanceUntil(() => window.Find("tai/enter") is { ActiveInTree: true } side && side.Get<Button>().AcceptsInput, 90, "the bets");
        Host.Click("taixiu/window/tai/enter");
        Host.Advance(0.5);
        Host.Engine.Input.TypeText("1");
        // Clicks on other parts of the same game window keep the keypad active, so 2 and 3 are
        // added to the amount.
        Host.ClickAt(TestHost.GetCentre(amount));
        Host.Engine.Input.TypeText("2");
        Host.ClickAt(TestHost.GetCentre(window.Find("clock")!));
        Host.Engine.Input.TypeText("3");
        Host.RunFrame();
        Assert.Equal("123", amount.Get<Label>().PlainText);

        Host.ClickAt(new(850, 60)); // the card table
        // After the click on the table the keypad no longer receives digits, so the amount stays
        // at 123.
        Host.Engine.Input.TypeText("4");
        Host.RunFrame();
        Assert.Equal("123", amount.Get<Label>().PlainText);
    }

    [Fact]
    public void The_Enter_key_confirms_a_question_that_opened_over_a_dropdown()
    {
        Host.Engine.Get<ScreenOpener>().Open(Door.Recharge);
        Host.Advance(1);
        Dropdown value = Host.Find("card form/value").Get<Dropdown>();
        Host.Click("card form/value");
        Assert.True(value.IsOpen);
        bool isConfirmed = false;
        Host.Engine.Get<IAppPanels>().ShowConfirm("Mua?", () => isConfirmed = true);
        Host.Advance(0.5);
        // One key press has to reach the question although the dropdown was opened first; at the
        // end the dropdown is closed and the action has run.
        Host.PressKey(Key.Enter);
        Assert.Equal((false, true), (value.IsOpen, isConfirmed));
    }

    [Fact]
    public void A_mini_game_blocks_clicks_on_the_page_behind_it()
    {
        Host.Engine.Get<ScreenOpener>().Open(Door.Recharge);
        Host.Advance(1);
        Node page = Host.Find("Windows/recharge"), backButton = page.Find("top/back")!;
        // Shows that the button can be reached without the game, so the next check proves that the
        // game is what blocks it.
        Assert.True(Host.Engine.Input.IsReachable(backButton));
        client.Games.OpenWindow("minipoker");
        Host.Advance(0.5);
        Assert.Equal(Host.Find("game windows/scrim"), Host.Engine.Input.FindNodeAt(TestHost.GetCentre(backButton)));
        Host.PressKey(Key.Escape);
        Host.Advance(0.5);
        Assert.True(Host.Engine.Input.IsReachable(backButton));
    }

    [Fact]
    public void Short_messages_move_only_for_a_window_in_the_centre()
    {
        Host.Engine.Get<IChat>().openChatBox(ChatChannel.Table);
        client.Games.OpenWindow("minipoker");
        Host.Advance(0.5);
        Node chat = Host.Find("Windows/chat/window");
        // The chat window must end to the left of the centre area; otherwise it would be a window
        // in the centre itself and the next line would prove nothing.
        Assert.True(chat.ToCanvasPoint(chat.Size).X <= ICardTable.CentreAreaLeft);
        Assert.Equal(client.Games.Table!.ToastTop, ShowMessage());
        Host.Click("help");
        Host.Advance(0.5);
        // With the rules open, the message must lie between the top of the canvas and the origin
        // of the rules window. Canvas heights are measured upwards, hence the subtraction.
        Assert.InRange(ShowMessage(), 0, Korval.Engine.Host.CanvasHeight - Host.Find("rules/window").ToCanvasPoint(default).Y);

        // Returns the distance between the message and the top of the canvas.
        float ShowMessage()
        {
            Host.Engine.Get<IAppPanels>().showError("Chưa đến lượt bạn.");
            Host.RunFrame();
            return Korval.Engine.Host.CanvasHeight - Host.Find("toast").ToCanvasPoint(default).Y;
        }
    }

    [Fact]
    public void The_announcement_of_the_players_turn_is_visible_above_open_panels_and_banners()
    {
        // An open panel must not hide the announcement, so the settings are opened before the
        // player's turn comes.
        Host.Engine.Get<ScreenOpener>().Open(Door.Settings);
        Node announcement = Host.Find("turn call/call");
        Host.AdvanceUntil(() => announcement.Active, 200, "the player's turn");
        Assert.True(announcement.EffectiveOpacity > 0);
        Host.Engine.Get<IBanners>().showNotifyAll("havy", "Mini Poker", "1,000", "25,014");
        Host.Advance(1);
        using (SKBitmap picture = Host.Draw())
        {
            // A point 16 units from the left edge at half height. Canvas Y grows upwards and
            // bitmap Y downwards, so the next line flips it, and the picture is drawn without a
            // scale so that units match pixels.
            Vector2 leftEnd = announcement.ToCanvasPoint(new(16, announcement.Height / 2));
            Assert.InRange(picture.GetPixel((int)leftEnd.X, (int)(Korval.Engine.Host.CanvasHeight - leftEnd.Y)).Red, 0, 60); // dark, unlike the red banner
        }

        Host.PressKey(Key.Escape);
        Host.Advance(0.5);
        Assert.False(announcement.Active);

        // The first announcement has ended, so the test waits for another turn to have one on
        // display when the connection breaks.
        Host.Engine.Get<ScreenOpener>().Open(Door.Settings);
        Host.AdvanceUntil(() => announcement.Active, 200, "the player's turn");
        client.BreakConnection();
        Host.Advance(0.5);
        Assert.False(announcement.Active); // a disconnected player cannot play
    }
}
