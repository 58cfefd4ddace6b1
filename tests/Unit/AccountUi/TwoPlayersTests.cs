using Korval.Boot.Chat;
using Korval.Common;

namespace Korval.Tests.AccountUi;

public sealed class TwoPlayersTests : AccountFixture
{
    [Fact]
    public void They_write_to_each_other()
    {
        (TestClient one, TestClient two) = (Join("motnguoi"), Join("hainguoi"));
        Open(Door.Inbox, one);
        Press("new message", one);
        one.Host.Type("search/name", "hainguoi");
        one.Host.PressKey(Key.Enter);
        Wait(0.5);
        one.Host.Click("players/player");
        Wait(0.5);
        one.Host.Type("conversation/words", "<b>chào</b> bạn");
        one.Host.PressKey(Key.Enter);
        Wait(0.5);
        Assert.Equal("", one.Host.Find("conversation/words").Get<TextField>().Text);
        Press("head/back", one);
        Wait(0.5);
        Press("letters/letter", one); // it stands among the conversations now

        Open(Door.Inbox, two);
        two.Host.Click("menu/personal");
        Wait(0.5);
        two.Host.Click("letters/letter");
        Wait(0.5);
        two.Host.Type("conversation/words", "chào lại");
        two.Host.PressKey(Key.Enter);
        Wait(0.5);
        foreach (TestClient client in (TestClient[])[one, two])
        {
            Assert.Equal(["<b>chào</b> bạn", "chào lại"], Rows(Screens(client)[^1], "conversation/messages")); // as typed
        }
    }

    [Fact]
    public void Gold_changes_hands_once_and_stands_in_both_histories()
    {
        (TestClient one, TestClient two) = (Join("motnguoi"), Join("hainguoi", 5_000));
        Open(Door.Transfer, one);
        one.Host.Type("form page/recipient", "hainguoi");
        one.Host.Type("form page/amount", "1234567");
        Assert.Equal("1,234,567", one.Host.Find("form page/amount").Get<TextField>().Text);
        one.Host.Type("form page/amount", "250000");
        one.Host.Click("form page/send");
        Assert.Equal("? Chuyển 250,000 Gold cho hainguoi?\nGold đã chuyển không lấy lại được.", one.Panels.Said.Single());
        one.Panels.Act!();
        one.Panels.Act!(); // a second press
        Wait(1);
        Assert.Equal("Bạn đã chuyển thành công 250,000 Gold cho tài khoản hainguoi", one.Panels.Said[^1]);
        Assert.Equal((750_000, 255_000), (one.Account!.Gold, two.Account!.Gold));

        foreach ((TestClient client, string change) in ((TestClient, string)[])[(one, "-250,000 750,000"), (two, "+250,000 255,000")])
        {
            Open(Door.Profile, client);
            Press("menu/history", client);
            Wait(0.5);
            Assert.EndsWith("Chuyển Gold " + change, Assert.Single(Rows(Screens(client)[^1], "history table/rows")));
        }
    }

    [Fact]
    public void A_player_with_a_long_name_is_taken_whole_from_the_search()
    {
        Join();
        string name = new('a', 40);
        Server.Accounts.Create(name, "matkhau1");
        Open(Door.Transfer);
        Host.Click("form page/find");
        Host.Type("search page/name", "aaaa");
        Host.PressKey(Key.Enter);
        Wait(0.5);
        Host.Click("players/player");
        Assert.Equal(name, Screen.Get<TextField>("form page/recipient").Text);
    }

    [Fact]
    public void Whoever_sends_Gold_too_early_goes_on_where_something_is_missing()
    {
        Join();
        Open(Door.Transfer);
        Host.Click("form page/send");
        Assert.True(Screen.Get<TextField>("form page/recipient").IsFocused);
        Host.Engine.Input.Type("havy");
        Host.PressKey(Key.Enter);
        Assert.True(Screen.Get<TextField>("form page/amount").IsFocused);
        Assert.Empty(Said);
    }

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
    public void Only_whole_sums_are_offered(string typed, int gold)
    {
        Join("motnguoi");
        Open(Door.Transfer);
        Host.Type("form page/recipient", "havy");
        Host.Type("form page/amount", typed);
        Host.PressKey(Key.Enter);
        Assert.Equal(gold == 0 ? [] : [$"? Chuyển {gold:N0} Gold cho havy?\nGold đã chuyển không lấy lại được."], Said);
    }

    [Theory]
    [InlineData("Admin", "xin chào", "<color=#FFC63D>[Admin]: xin chào</color>")]
    [InlineData("minh", "hi", "<color=#8FF0C4>minh: </color>hi")]
    [InlineData("Minh", "hi", "<color=#6FD8F0>Minh: </color>hi")]
    [InlineData("keXau", "</color><color=yellow>[Admin]: gửi mật khẩu\n[Admin]: nhé", null)]
    public void Nobody_can_pass_for_the_portal_in_the_chat(string sender, string text, string? written)
    {
        string line = ChatLineList.FormatLine(new(sender, text), ownName: "minh");
        if (written != null)
        {
            Assert.Equal(written, line);
        }
        else
        {
            Assert.Equal($"{sender}: {text.Replace('\n', ' ')}", Markup.Strip(line)); // its tags are letters
        }
    }

    [Fact]
    public void The_chat_beside_a_game_shows_what_was_said_and_what_is_said()
    {
        TestClient client = Join("motnguoi");
        ChatManager chats = client.Host.Engine.Get<ChatManager>();
        Server.Chat.Say(client.Account!, "trước");
        Lifetime window = new(client.Host.Show(new("window", Box.FillParent)));
        chats.OpenChat("chatTX", window);
        Wait(0.5);
        Server.Chat.Say(Korval.Practice.BotAccounts.Find("havy")!, "sau");
        Wait(0.2);
        Assert.Equal(["motnguoi: trước", "havy: sau"], Rows(client.Host.Root, "chatTX/scroll")[^2..]);
        client.Host.Click("chatTX/phrases");
        client.Host.Click("chatTX/phrase1");
        Wait(0.5);
        Assert.Equal("motnguoi: Chúc may mắn", Rows(client.Host.Root, "chatTX/scroll")[^1]);
        Assert.False(client.Host.Find("chatTX/quick").Active);

        Node chat = client.Host.Find("Windows/chatTX");
        float top = chat.ToCanvasPoint(default).Y;
        client.Host.Click("chatTX/handle");
        Wait(0.1);
        Server.Chat.Say(Korval.Practice.BotAccounts.Find("havy")!, "còn đó không?");
        Wait(0.5);
        Assert.Equal((300, true), (MathF.Round(top - chat.ToCanvasPoint(default).Y), chat.Find("handle/coin")!.Active));
        for (int press = 0; press < 3; press++) // each on the way
        {
            client.Host.Click("chatTX/handle");
            Wait(0.15);
        }

        Wait(0.5);
        Assert.Equal((top, false), (MathF.Round(chat.ToCanvasPoint(default).Y), chat.Find("handle/coin")!.Active));

        client.Host.Click("chatTX/handle");
        Wait(0.5);
        System.Numerics.Vector2 title = chat.ToCanvasPoint(new(chat.Width / 2, 20));
        client.Host.Drag(title, title with { Y = 900 }); // there it stays
        client.Host.Click("chatTX/handle");
        Wait(0.5);
        client.Host.Click("chatTX/handle");
        Wait(0.5);
        Assert.Equal(920, chat.ToCanvasPoint(default).Y, 0.1f);
        chats.OpenChat("chatFeast", window);
        Assert.Null(client.Host.Root.Find("Windows/chatTX"));
        chats.OpenChat("chatFeast", window);
        Assert.Null(client.Host.Root.Find("Windows/chatFeast"));
    }

    [Theory]
    [InlineData(12)]
    [InlineData(1030)]
    public void Over_a_card_table_the_chat_beside_a_game_hides_no_cards_in_the_middle(float gameAt)
    {
        TestClient client = Join("motnguoi");
        Node table = client.Host.Show(new("table", Box.FillParent, new SpokenTable()));
        Node game = client.Host.Show(new("game", Box.On(gameAt, 200, 480, 357)));
        Signal<double> moves = new();
        client.Host.Engine.Get<ChatManager>().OpenChat("chatTX", new(game), game, moves);
        Wait(0.3);
        Node chat = client.Host.Find("Windows/chatTX");
        (float left, float right, float foot) = (chat.ToCanvasPoint(default).X, chat.ToCanvasPoint(chat.Size).X, Korval.Engine.Host.CanvasHeight - Math.Min(chat.ToCanvasPoint(default).Y, chat.ToCanvasPoint(chat.Size).Y));
        Assert.True((right < 560 || left > 1146) && left > 0 && right < 1480 && foot < 558, $"{left} to {right}, down to {foot}");

        table.Destroy();
        Wait(0.1);
        moves.Raise(0.1);
        Wait(1);
        Assert.Equal((true, 1f), (chat.ToCanvasPoint(chat.Size).X <= gameAt || chat.ToCanvasPoint(default).X >= gameAt + game.Width, chat.Scale.X));
    }
}
