/*
 * Checks, through simulated clicks, how the chat beside a mini game keeps its text, position and
 * visibility while other windows open and close. xUnit creates a new instance for each test, so
 * each one starts with its own client. A test logs in with the game window kept, toggles the chat
 * with ClickChatButton, and inspects nodes after advancing the host.
 */
using Korval.Common;

namespace Korval.Tests.Chat;

/// <summary>Tests of a mini game's chat while other windows are open.</summary>
public sealed class MiniGameChatTests : IDisposable
{
    private readonly TestClient client = TestClient.CreateFullClient();

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;

    /// <summary>
    /// The same button opens, shows or closes the chat depending on its current state, so a test
    /// must know that state before it calls this.
    /// </summary>
    private void ClickChatButton()
    {
        Host.Click("Windows/taixiu/chat");
        Host.Advance(1);
    }

    private bool IsVisible(string nodePath) => Host.Engine.Panes.IsVisible(Host.Find(nodePath));

    [Fact]
    public void Closing_a_mini_game_chat_keeps_the_typed_text()
    {
        client.LogIn(keepsGameWindow: true);
        Host.Advance(1);
        ClickChatButton();
        Host.EnterText("chatTX/input", "chờ chút");
        ClickChatButton();
        client.Games.OpenWindow("baucua");
        Host.Advance(1);
        Host.Click("Windows/baucua/chat");
        Host.Advance(1);
        // The second game's chat is a different node, chatFeast, yet it must show the text typed
        // into chatTX.
        Assert.Equal("chờ chút", Host.Find("chatFeast/input").Get<TextField>().Text);
        Host.Click("chatFeast/send");
        Host.Click("chatFeast/close");
        // Sending must also discard the kept text, or it would come back when the chat is
        // reopened.
        Host.Click("Windows/baucua/chat");
        Host.Advance(1);
        Assert.Equal("", Host.Find("chatFeast/input").Get<TextField>().Text);
    }

    [Fact]
    public void A_mini_game_chat_stays_next_to_its_game()
    {
        client.LogIn(keepsGameWindow: true);
        Host.Advance(1);
        IChat chat = Host.Engine.Get<IChat>();
        chat.openChatBox(ChatChannel.General);
        Host.Advance(0.5);
        ClickChatButton();
        Assert.Equal((false, true), (chat.IsOpen, IsVisible("Windows/chatTX")));

        client.Games.OpenWindow("minipoker");
        Host.Advance(1);
        Assert.Equal(12, Host.Find("Windows/taixiu/window").ToCanvasPoint(default).X, 0.1f); // the position that the game would have without a chat
        Assert.False(IsVisible("Windows/chatTX"));
        // The chat is hidden here but still exists, so this click shows it instead of closing it.
        ClickChatButton();
        Assert.True(IsVisible("Windows/chatTX"));

        Node chatWindow = Host.Find("Windows/chatTX");
        float top = chatWindow.ToCanvasPoint(default).Y;
        Host.Click("chatTX/handle"); // moves the chat down; it must stay there when it follows its game
        Host.Advance(0.5);
        float loweredTop = chatWindow.ToCanvasPoint(default).Y;
        client.Games.OpenWindow("war");
        Host.Advance(1);
        Assert.Equal(loweredTop, chatWindow.ToCanvasPoint(default).Y, 0.5f);
        Host.Find("chatTX/handle").Get<Button>().Click();
        Host.Advance(0.5);
        Assert.Equal(top, chatWindow.ToCanvasPoint(default).Y, 0.5f);
        ClickChatButton();
        // Host.Root.Find gives null for a missing node, which tells a closed chat from a hidden
        // one.
        Assert.Null(Host.Root.Find("Windows/chatTX"));

        ClickChatButton();
        Host.AdvanceUntil(() => Host.Find("Windows/taixiu/window/xiu/enter").Get<Button>().AcceptsInput, 90, "the bets");
        Host.Click("Windows/taixiu/window/xiu/enter");
        Host.Advance(0.5);
        Assert.False(IsVisible("Windows/chatTX")); // the keypad covers the chat
        // Unlike the click after minipoker opened, this one closes the chat although it is not
        // visible.
        ClickChatButton();
        Assert.Null(Host.Root.Find("Windows/chatTX"));
    }

    [Fact]
    public void A_mini_game_chat_fades_out_with_its_game()
    {
        client.LogIn(keepsGameWindow: true);
        Host.Advance(1);
        ClickChatButton();
        Host.Advance(0.5);
        // The node is fetched before the game closes, because the last check needs it after it has
        // been destroyed.
        Node chat = Host.Find("Windows/chatTX");
        Assert.Equal(1, chat.EffectiveOpacity);
        Host.Click("Windows/taixiu/close");
        Host.Advance(0.1);
        Assert.InRange(chat.EffectiveOpacity, 0.1f, 0.8f);
        Host.Advance(0.1);
        Assert.True(chat.Destroyed);
    }
}
