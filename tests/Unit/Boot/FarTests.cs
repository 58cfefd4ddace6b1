/*
 * Tests what the client shows and accepts while answers from the server are delayed. The
 * constructor puts a RoughLink into the client's connection, and its delay is read from a field
 * that each test sets. The tests look once after 0.8 seconds, before a delay of one second is
 * over, and again after it: values must be blank and buttons not ready at first, and then filled
 * in and usable.
 */
using Korval.Games.TienLen;

namespace Korval.Tests.Boot;

/// <summary>What a player sees and can press while the server's answer is still on its way.</summary>
public sealed class FarTests : IDisposable
{
    private readonly TestClient client = TestClient.Whole();

    /// <summary>Seconds until a frame from the server is here.</summary>
    private Func<double> delay = static () => 0;

    public FarTests()
    {
        // The lambda calls the field anew each time, so a test can change the delay while the
        // connection is in use. Passing the field itself would fix it at zero.
        Weather weather = new() { Delay = () => delay() };
        client.Road = link => new RoughLink(link, client.Server.Clock, weather);
    }

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;

    private Button Button(string path) => Host.Find(path).Get<Button>();

    private string Text(string path) => Host.Find(path).Get<Label>().PlainText;

    [Theory]
    [InlineData("minipoker", "spin")]
    [InlineData("minipoker", "automatic")]
    [InlineData("hoaqua", "spin")]
    [InlineData("war", "spin")]
    [InlineData("caothap", "start")]
    [InlineData("daptrung", "egg0/shell")]
    public void Nothing_looks_ready_before_its_stakes_have_come(string game, string button)
    {
        client.LogIn();
        // The delay begins after the login, so it affects the data of the game and not the way
        // there.
        delay = static () => 1;
        client.Games.Open(game);
        Host.Advance(0.8);
        Button plays = Button($"Windows/{game}/window/{button}");
        // Either sign is enough: the button shows that it is waiting, or it cannot be used.
        Assert.True(plays.Waiting || !plays.Usable);
        Host.Advance(0.8);
        Assert.True(plays.IsUsable);
    }

    [Fact]
    public void A_round_that_nobody_has_told_of_is_blank()
    {
        const string TaiXiu = "Windows/taixiu/window/", BauCua = "Windows/baucua/window/";
        string[] shown = [TaiXiu + "session", TaiXiu + "clock/seconds", TaiXiu + "tai/players", TaiXiu + "tai/own/gold", TaiXiu + "xiu/pot/gold", BauCua + "clock/seconds", BauCua + "crab/pot"];
        // The delay depends on the session: the login is answered at once, and what follows it
        // takes a second.
        delay = () => client.Session.loggedIn ? 1 : 0;
        client.LogIn(withWindow: true);
        client.Games.Open("baucua");
        Host.Advance(0.8);
        // Comparing pairs of path and text makes a failure name the part that was not blank.
        Assert.All(shown, part => Assert.Equal((part, ""), (part, Text(part))));
        Host.Advance(0.8);
        Assert.All(shown, part => Assert.NotEqual((part, ""), (part, Text(part))));

        Host.Click(TaiXiu + "results/trend");
        Host.Advance(0.8);
        Assert.Equal("", Text(TaiXiu + "trend board/latest"));
        Host.Advance(0.8);
        Assert.NotEqual("", Text(TaiXiu + "trend board/latest"));
    }

    [Fact]
    public void At_a_table_nobody_sits_before_it_is_known_who_and_each_press_is_seen_at_once()
    {
        client.LogIn();
        client.Session.table = new(TienLenGame.Info);
        Host.Engine.Scenes.Load("TableList");
        Host.Frame();
        Assert.Equal(("TIẾN LÊN MIỀN NAM", "2,000,000"), (Text("TableList/game/title"), Text("TableList/gold/amount")));
        Host.Until(() => Button("TableList/quick").IsUsable, what: "the bets");
        Host.Click("TableList/quick");
        // Frames are delayed from the moment the client has a table. It therefore opens quickly,
        // and the list of its players is still on the way at the next check.
        delay = () => client.Games.Table == null ? 0 : 1;
        Host.Until(() => client.Games.Table != null, what: "a table");
        Host.Advance(0.8);
        Assert.False(Host.Find("TLMN/seat0").Active);
        Host.Until(() => Host.Find("TLMN/seat1").Active, what: "the players");
        foreach (string button in (string[])["TLMN/seat1/avatar", "TLMN/back"])
        {
            Host.Click(button);
            // The answer to the click needs a second, so the button must show by itself that it
            // was pressed.
            Assert.True(Button(button).Waiting);
        }
    }
}
