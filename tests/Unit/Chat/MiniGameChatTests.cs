using Korval.Common;

namespace Korval.Tests.Chat;

/// <summary>The chat of a small game among all else that can be open.</summary>
public sealed class BesideGameTests : IDisposable
{
    private readonly TestClient client = TestClient.Whole();

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;

    private void PressChat()
    {
        Host.Click("Windows/taixiu/chat");
        Host.Advance(1);
    }

    private bool IsSeen(string node) => Host.Engine.Panes.IsVisible(Host.Find(node));

    [Fact]
    public void It_takes_the_place_of_the_large_chat_and_goes_with_its_game()
    {
        client.LogIn(withWindow: true);
        Host.Advance(1);
        IChat chat = Host.Engine.Get<IChat>();
        chat.openChatBox(ChatChannel.General);
        Host.Advance(0.5);
        PressChat();
        Assert.Equal((false, true), (chat.IsOpen, IsSeen("Windows/chatTX")));

        client.Games.OpenWindow("minipoker");
        Host.Advance(1);
        Assert.Equal(12, Host.Find("Windows/taixiu/window").ToCanvasPoint(default).X, 0.1f); // at the side, as if no chat had moved it
        Assert.False(IsSeen("Windows/chatTX"));
        PressChat();
        Assert.True(IsSeen("Windows/chatTX"));

        Node chatWindow = Host.Find("Windows/chatTX");
        float top = chatWindow.ToCanvasPoint(default).Y;
        Host.Click("chatTX/handle"); // out of the way, where it stays while it goes along
        Host.Advance(0.5);
        float down = chatWindow.ToCanvasPoint(default).Y;
        client.Games.OpenWindow("war");
        Host.Advance(1);
        Assert.Equal(down, chatWindow.ToCanvasPoint(default).Y, 0.5f);
        Host.Find("chatTX/handle").Get<Button>().Click();
        Host.Advance(0.5);
        Assert.Equal(top, chatWindow.ToCanvasPoint(default).Y, 0.5f);
        PressChat();
        Assert.Null(Host.Root.Find("Windows/chatTX"));

        PressChat();
        Host.Until(() => Host.Find("Windows/taixiu/window/xiu/enter").Get<Button>().AcceptsInput, 90, "the bets");
        Host.Click("Windows/taixiu/window/xiu/enter");
        Host.Advance(0.5);
        Assert.False(IsSeen("Windows/chatTX")); // the keypad lies there
        PressChat();
        Assert.Null(Host.Root.Find("Windows/chatTX"));
    }
}
