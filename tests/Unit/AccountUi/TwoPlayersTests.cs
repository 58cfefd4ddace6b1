/*
 * Drives the account windows and the chats through simulated clicks, keys and typed text, and
 * compares what the clients then show with what the server holds. The two-player tests log in two
 * clients and alternate between them, so a change made by one must reach the other through the
 * server. Time moves on only where a test calls Wait, which is why nearly every step that needs a
 * reply or a movement is followed by one. The chat tests look at the formatting of a line, the
 * shared chat window and its place beside a game.
 */
using Korval.Boot.Chat;
using Korval.Common;

namespace Korval.Tests.AccountUi;

public sealed class TwoPlayersTests : AccountFixture
{
    [Fact]
    public void Two_players_can_exchange_private_messages()
    {
        (TestClient sender, TestClient recipient) = (LogInPlayer("motnguoi"), LogInPlayer("hainguoi"));
        Open(Door.Inbox, sender);
        Click("new message", sender);
        sender.Host.EnterText("search/name", "hainguoi");
        sender.Host.PressKey(Key.Enter);
        Wait(0.5);
        sender.Host.Click("players/player");
        Wait(0.5);
        // The tags and the accented letters are sent on purpose: the text must come back unchanged
        // in both clients at the end.
        sender.Host.EnterText("conversation/words", "<b>chào</b> bạn");
        sender.Host.PressKey(Key.Enter);
        Wait(0.5);
        // An empty field shows that Enter has sent the text, so pressing it again would not repeat
        // the message.
        Assert.Equal("", sender.Host.Find("conversation/words").Get<TextField>().Text);
        Click("head/back", sender);
        Wait(0.5);
        Click("letters/letter", sender); // the list now contains the new conversation

        Open(Door.Inbox, recipient);
        recipient.Host.Click("menu/personal");
        Wait(0.5);
        recipient.Host.Click("letters/letter");
        Wait(0.5);
        recipient.Host.EnterText("conversation/words", "chào lại");
        recipient.Host.PressKey(Key.Enter);
        Wait(0.5);
        // The sender's conversation has been open since before the reply was written and gets no
        // further click, so the reply must appear there by itself.
        foreach (TestClient client in (TestClient[])[sender, recipient])
        {
            Assert.Equal(["<b>chào</b> bạn", "chào lại"], GetRowTexts(GetScreens(client)[^1], "conversation/messages")); // tags are shown as typed
        }
    }

    [Fact]
    public void A_transfer_appears_in_the_history_of_both_players()
    {
        (TestClient sender, TestClient recipient) = (LogInPlayer("motnguoi"), LogInPlayer("hainguoi", 5_000));
        Open(Door.Transfer, sender);
        sender.Host.EnterText("form page/recipient", "hainguoi");
        sender.Host.EnterText("form page/amount", "1234567");
        Assert.Equal("1,234,567", sender.Host.Find("form page/amount").Get<TextField>().Text);
        // EnterText replaces the earlier amount: the question below names 250,000 and not a longer
        // number.
        sender.Host.EnterText("form page/amount", "250000");
        sender.Host.Click("form page/send");
        Assert.Equal("? Chuyển 250,000 Gold cho hainguoi?\nGold đã chuyển không lấy lại được.", sender.Panels.ShownTexts.Single());
        sender.Panels.ConfirmLastQuestion!();
        sender.Panels.ConfirmLastQuestion!(); // confirming twice must not transfer twice
        Wait(1);
        Assert.Equal("Bạn đã chuyển thành công 250,000 Gold cho tài khoản hainguoi", sender.Panels.ShownTexts[^1]);
        // The sender started with 1,000,000 and the recipient with 5,000. The whole 250,000 moves
        // once and without a fee: 750,000 and 255,000.
        Assert.Equal((750_000, 255_000), (sender.Account!.Gold, recipient.Account!.Gold));

        // A history row ends with the signed change and then the balance after it. Assert.Single
        // below also proves that the second confirmation left no second row.
        foreach ((TestClient client, string change) in ((TestClient, string)[])[(sender, "-250,000 750,000"), (recipient, "+250,000 255,000")])
        {
            Open(Door.Profile, client);
            Click("menu/history", client);
            Wait(0.5);
            Assert.EndsWith("Chuyển Gold " + change, Assert.Single(GetRowTexts(GetScreens(client)[^1], "history table/rows")));
        }
    }

    [Fact]
    public void A_long_player_name_is_copied_completely_from_the_search_results()
    {
        LogInPlayer();
        string name = new('a', 40);
        Server.Accounts.Create(name, "matkhau1");
        Open(Door.Transfer);
        Host.Click("form page/find");
        // Only four of the 40 letters are typed, so the full name checked at the end can only come
        // from the chosen search result.
        Host.EnterText("search page/name", "aaaa");
        Host.PressKey(Key.Enter);
        Wait(0.5);
        Host.Click("players/player");
        Assert.Equal(name, Screen.Get<TextField>("form page/recipient").Text);
    }

    [Fact]
    public void Sending_an_incomplete_transfer_focuses_the_empty_field()
    {
        LogInPlayer();
        Open(Door.Transfer);
        Host.Click("form page/send");
        Assert.True(Screen.Get<TextField>("form page/recipient").IsFocused);
        // The text goes to whichever field has the focus, not to a named one. It fills the
        // recipient only if the focus set by the failed sending is real, and Enter then moves on
        // to the amount.
        Host.Engine.Input.TypeText("havy");
        Host.PressKey(Key.Enter);
        Assert.True(Screen.Get<TextField>("form page/amount").IsFocused);
        Assert.Empty(Messages);
    }

    /// <summary>
    /// An expected amount of 0 means that the input is refused and no question appears. Commas,
    /// points and spaces count as separators of thousands, so 1.000.000 is a million, while 1.5 and
    /// 1.0000 are refused because their last group does not have three digits. The number with
    /// twenty digits is too large even for a long.
    /// </summary>
    [Theory]
    [InlineData("", 0)]
    [InlineData("0", 0)]
    [InlineData("-5", 0)]
    [InlineData("1.5", 0)]
    [InlineData("99999999999999999999", 0)]
    [InlineData("12x", 0)]
    [InlineData("1,000", 1000)]
    [InlineData("1.000.000", 1_000_000)]
    [InlineData("1.0000", 0)]
    [InlineData(" 1 000 000 ", 1_000_000)]
    public void Only_positive_whole_amounts_can_be_transferred(string typed, int expectedAmount)
    {
        LogInPlayer("motnguoi");
        Open(Door.Transfer);
        Host.EnterText("form page/recipient", "havy");
        Host.EnterText("form page/amount", typed);
        // Enter in the amount field does the same as the send button, so a valid amount leads
        // straight to the question.
        Host.PressKey(Key.Enter);
        Assert.Equal(expectedAmount == 0 ? [] : [$"? Chuyển {expectedAmount:N0} Gold cho havy?\nGold đã chuyển không lấy lại được."], Messages);
    }

    /// <summary>
    /// The own name is minh in lower case. Minh gets a different colour, so the comparison of names
    /// respects case. A null markup means that the row is checked by its visible text instead.
    /// </summary>
    [Theory]
    [InlineData("Admin", "xin chào", "<color=#FFC63D>[Admin]: xin chào</color>")]
    [InlineData("minh", "hi", "<color=#8FF0C4>minh: </color>hi")]
    [InlineData("Minh", "hi", "<color=#6FD8F0>Minh: </color>hi")]
    [InlineData("keXau", "</color><color=yellow>[Admin]: gửi mật khẩu\n[Admin]: nhé", null)]
    public void Players_cannot_imitate_the_portal_in_the_chat(string sender, string text, string? expectedMarkup)
    {
        string line = CompactChatRowLook.FormatAsMarkup(new(sender, text), ownName: "minh");
        if (expectedMarkup != null)
        {
            Assert.Equal(expectedMarkup, line);
        }
        else
        {
            // The line break becomes a space, because otherwise the second half of the text would
            // look like a separate row written by the Admin.
            Assert.Equal($"{sender}: {text.Replace('\n', ' ')}", Markup.RemoveTags(line)); // tags that the player has typed are shown as text
        }
    }

    [Fact]
    public void The_mini_game_chat_shows_old_and_new_messages()
    {
        TestClient client = LogInPlayer("motnguoi");
        ChatManager chats = client.Host.Engine.Get<ChatManager>();
        // Said before the chat is opened, so this row can only come from the stored history. The
        // later one arrives while the chat is open.
        Server.Chat.Say(client.Account!, "trước");
        Lifetime window = new(client.Host.Show(new("window", Box.FillParent)));
        chats.OpenChat("chatTX", window);
        Wait(0.5);
        Server.Chat.Say(Korval.Practice.BotAccounts.Find("havy")!, "sau");
        Wait(0.2);
        // Only the last two rows are compared, so older rows in the history do not matter.
        Assert.Equal(["motnguoi: trước", "havy: sau"], GetRowTexts(client.Host.Root, "chatTX/scroll")[^2..]);
        client.Host.Click("chatTX/phrases");
        // Choosing a phrase sends it at once and hides the list of phrases, without a press of
        // Enter.
        client.Host.Click("chatTX/phrase1");
        Wait(0.5);
        Assert.Equal("motnguoi: Chúc may mắn", GetRowTexts(client.Host.Root, "chatTX/scroll")[^1]);
        Assert.False(client.Host.Find("chatTX/quick").Active);

        Node chat = client.Host.Find("Windows/chatTX");
        float top = chat.ToCanvasPoint(default).Y;
        client.Host.Click("chatTX/handle");
        Wait(0.1);
        Server.Chat.Say(Korval.Practice.BotAccounts.Find("havy")!, "còn đó không?");
        Wait(0.5);
        // Y grows upwards on the canvas, so the handle has lowered the window by 300. The coin on
        // the handle appears because a message came in while the window was down.
        Assert.Equal((300, true), (MathF.Round(top - chat.ToCanvasPoint(default).Y), chat.Find("handle/coin")!.Active));
        // The window is down before the loop, so an odd number of clicks must leave it up. The
        // pause of 0.15 is too short for a movement to finish.
        for (int click = 0; click < 3; click++) // each click interrupts the previous movement
        {
            client.Host.Click("chatTX/handle");
            Wait(0.15);
        }

        Wait(0.5);
        Assert.Equal((top, false), (MathF.Round(chat.ToCanvasPoint(default).Y), chat.Find("handle/coin")!.Active));

        client.Host.Click("chatTX/handle");
        Wait(0.5);
        // The point lies 20 below the top edge of the window. Dragging it to 900 therefore puts
        // the edge at 920, the value expected after the handle has been clicked twice more.
        System.Numerics.Vector2 title = chat.ToCanvasPoint(new(chat.Width / 2, 20));
        client.Host.Drag(title, title with { Y = 900 }); // the window then stays at the dragged position
        client.Host.Click("chatTX/handle");
        Wait(0.5);
        client.Host.Click("chatTX/handle");
        Wait(0.5);
        Assert.Equal(920, chat.ToCanvasPoint(default).Y, 0.1f);
        // Opening another chat replaces the open one, and opening the same chat again closes it.
        chats.OpenChat("chatFeast", window);
        Assert.Null(client.Host.Root.Find("Windows/chatTX"));
        chats.OpenChat("chatFeast", window);
        Assert.Null(client.Host.Root.Find("Windows/chatFeast"));
    }

    /// <summary>
    /// The game is 480 wide, so it covers 12 to 492 in the first case and 1030 to 1510 in the
    /// second. The chat has to find room for both.
    /// </summary>
    [Theory]
    [InlineData(12)]
    [InlineData(1030)]
    public void At_a_card_table_the_mini_game_chat_covers_no_cards(float gameX)
    {
        TestClient client = LogInPlayer("motnguoi");
        Node table = client.Host.Show(new("table", Box.FillParent, new RecordingCardTable()));
        Node game = client.Host.Show(new("game", Box.OnCanvas(gameX, 200, 480, 357)));
        Signal<double> gameMoved = new();
        client.Host.Engine.Get<ChatManager>().OpenChat("chatTX", new(game), game, gameMoved);
        Wait(0.3);
        Node chat = client.Host.Find("Windows/chatTX");
        (float left, float right, float bottom) = (chat.ToCanvasPoint(default).X, chat.ToCanvasPoint(chat.Size).X, Korval.Engine.Host.CanvasHeight - Math.Min(chat.ToCanvasPoint(default).Y, chat.ToCanvasPoint(chat.Size).Y));
        // The chat must lie entirely to the left or right of the centre area. The value bottom is
        // measured from the top of the canvas, hence the subtraction from its height above.
        Assert.True((right <= ICardTable.CentreAreaLeft || left >= ICardTable.CentreAreaRight) && left > 0 && right < 1480 && bottom < 558, $"{left} to {right}, down to {bottom}");

        // Without a card table the centre is free again. After the signal the chat must stand
        // beside the game without overlapping it, and at full size.
        table.Destroy();
        Wait(0.1);
        gameMoved.Raise(0.1);
        Wait(1);
        Assert.Equal((true, 1f), (chat.ToCanvasPoint(chat.Size).X <= gameX || chat.ToCanvasPoint(default).X >= gameX + game.Width, chat.Scale.X));
    }
}
