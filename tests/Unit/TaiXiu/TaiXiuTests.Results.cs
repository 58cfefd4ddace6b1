using Korval.Common;
using Korval.Games.TaiXiu;

namespace Korval.Tests.TaiXiu;

/// <summary>The dice are told to who has seen them, and to nobody before.</summary>
public sealed partial class TaiXiuTests
{
    [Theory]
    [InlineData("hand")]
    [InlineData("time")]
    [InlineData("game over")]
    public void A_covered_result_is_told_once_and_not_before(string way)
    {
        Open();
        Host.Click("molding");
        Push("SELL_GATE", static note => note.WriteByte(5));
        Host.Advance(5);
        ShowResult(0, 6, 3, 5);
        Push("DIVIDE_CHIP", static note => note.WriteInt(280_000));
        Host.Advance(4);
        Assert.Equal(("?", false, false), (Text("sign/number"), Shown("wins"), Shown("told/won")));

        switch (way)
        {
            case "hand":
                System.Numerics.Vector2 bowl = TestHost.MiddleOf(Window.Find("bowl")!);
                Host.Drag(bowl, bowl + new System.Numerics.Vector2(40, 0), steps: 20);
                Assert.False(Shown("wins"));
                Host.Drag(bowl + new System.Numerics.Vector2(40, 0), bowl + new System.Numerics.Vector2(250, 0), steps: 20);
                break;
            case "time":
                Host.Advance(6.5);
                break;
            default:
                Push("GAMEOVER", static note => note.WriteByte(1).WriteByte(0));
                break;
        }

        Host.Advance(2);
        Assert.Equal(("14", true, "+ 280,000"), (Text("sign/number"), Shown("wins"), Text("told/won/gold")));
        Assert.Equal("taixiu/big-wins", Window.Get<Picture>("wins").Name);
        Push("PREPARE", static note => note.WriteByte(5));
        Assert.False(Shown("wins") || Shown("bowl") || Shown("dice"));
    }

    /// <summary>The strip has big, small, small.</summary>
    [Theory]
    [InlineData("sssssssbss", 0, 8)]
    [InlineData("bss", 2, 3)]
    [InlineData("ss", 0, 0)]
    [InlineData("bssb", 0, 1)] // the report has the newest round first
    [InlineData("bssb", 2, 3)]
    [InlineData("ssbs", 0, 3)] // or the strip
    [InlineData("ssbs", 2, 0)]
    public void A_result_in_the_strip_leads_to_its_round(string reported, int cell, int expected)
    {
        int asked = 0;
        client.Server.OnPlayerCommand("TAIXIU.REPORT", (session, _) => session.Reply("TAIXIU.REPORT", reply =>
        {
            reply.WriteInt(reported.Length);
            for (int i = 0; i < reported.Length; i++)
            {
                reply.WriteInt(i + 1).WriteInt(1).WriteInt(2).WriteInt(3).WriteInt(reported[i] == 'b' ? 11 : 6);
            }
        }));
        client.Server.OnPlayerCommand("TAIXIU.MATCH_INFO", (session, request) =>
        {
            asked = request.ReadInt();
            session.Reply("TAIXIU.MATCH_INFO", static reply => reply.WriteByte(1).WriteByte(2).WriteByte(3).WriteByte(1));
        });
        Open();
        MoveAway();
        Host.Click("cell" + cell);
        Host.Advance(3);
        Assert.Equal((expected, expected > 0), (asked, Shown("detail")));
    }

    [Theory]
    [InlineData(98_000, "won/gold", "+ 98,000")]
    [InlineData(-50_000, "note/text", "- 50,000")]
    public void Who_has_come_too_late_for_the_dice_still_hears_what_they_have_brought(int change, string place, string expected)
    {
        phase = "showResult";
        MoveAway();
        Open();
        Push("DIVIDE_CHIP", note => note.WriteInt(change)); // right behind the answer
        Host.Advance(2.4);
        Assert.Equal((true, expected), (Shown("told/" + place), Text("told/" + place)));
    }

    [Fact]
    public void Whatever_the_server_still_pays_when_the_dice_are_out_is_told_too()
    {
        own = (50_000, 20_000);
        Open();
        ShowResult(0, 6, 3, 5);
        Push("DIVIDE_CHIP", static note => note.WriteInt(49_000));
        Host.Advance(4);
        Assert.Equal((true, "+ 49,000"), (Shown("told/won"), Text("told/won/gold")));
        Push("DIVIDE_CHIP", static note => note.WriteInt(-20_000));
        Host.Advance(0.5);
        Assert.Equal((false, true, "- 20,000"), (Shown("told/won"), Shown("told/note"), Text("told/note/text")));
    }

    [Fact]
    public void Gold_from_elsewhere_does_not_wait_for_a_loss_that_is_never_told()
    {
        own = (50_000, 0);
        Open();
        ShowResult(1, 1, 2, 3);
        Host.Advance(9);
        client.Session.UpdateBalance("chip", 3_000_000);
        Host.Advance(2.2);
        Assert.Equal("3,000,000", Text("balance/amount"));
    }

    /// <summary>The link has stood still, and all comes at once.</summary>
    [Theory]
    [InlineData(0, "Phiên trước: +98,000 Gold")]
    [InlineData(6, null)]
    public void Whose_next_round_begins_before_he_has_seen_the_dice_reads_what_they_have_brought(double seen, string? told)
    {
        own = (50_000, 0);
        Open();
        ShowResult(0, 6, 3, 5);
        Push("DIVIDE_CHIP", static note => note.WriteInt(98_000));
        Host.Advance(seen);
        Push("PREPARE", static note => note.WriteByte(5));
        Push("START", static note => note.WriteByte(50).WriteInt(128_406));
        Assert.Equal(told, Window.Find("toast/text") is { ActiveInTree: true } toast ? toast.Get<Label>().PlainText : null);
    }

    [Fact]
    public void A_win_that_comes_late_is_not_that_of_the_next_round()
    {
        own = (50_000, 0);
        Open();
        ShowResult(0, 6, 3, 5);
        Push("PREPARE", static note => note.WriteByte(5));
        Push("DIVIDE_CHIP", static note => note.WriteInt(98_000));
        Assert.Equal("Phiên trước: +98,000 Gold", Text("toast/text"));
        Push("START", static note => note.WriteByte(50).WriteInt(128_406));
        Push("SELL_GATE", static note => note.WriteByte(5));
        ShowResult(1, 1, 1, 1);
        Host.Advance(4);
        Assert.Equal((true, false), (Shown("wins"), Shown("told/won")));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_round_that_is_over_as_soon_as_it_is_decided_tells_nothing_before_the_dice(bool byHand)
    {
        Open();
        if (byHand)
        {
            Host.Click("molding");
        }

        Push("SELL_GATE", static note => note.WriteByte(5));
        Host.Advance(5);
        ShowResult(0, 6, 3, 5);
        Push("GAMEOVER", static note => note.WriteByte(4).WriteByte(0).WriteByte(1).WriteByte(1).WriteByte(0));
        Host.Advance(1);
        Assert.Equal((false, false), (Shown("wins"), Shown("cell3")));
        Host.Advance(byHand ? 10 : 2);
        Assert.Equal(("14", true, true, "taixiu/die-6"), (Text("sign/number"), Shown("wins"), Shown("cell3"), Window.Get<Picture>("dice/die0").Name));
        Assert.True(Shown("dice"));
    }

    [Fact]
    public void No_list_tells_of_a_covered_result()
    {
        client.Server.OnPlayerCommand("TAIXIU.GET_INFO", static (session, _) => session.Reply("TAIXIU.GET_INFO", static reply => reply.WriteList([5, 4], static (row, last) =>
            row.WriteString($"#12840{last}").WriteString("").WriteString("1,000").WriteString("Tài").WriteString("6-3-5").WriteString("14").WriteString("2,000").WriteString(""))));
        client.Server.OnPlayerCommand("TAIXIU.REPORT", static (session, _) => session.Reply("TAIXIU.REPORT", static reply =>
            reply.WriteInt(2).WriteInt(128_404).WriteInt(1).WriteInt(1).WriteInt(1).WriteInt(3).WriteInt(128_405).WriteInt(6).WriteInt(3).WriteInt(5).WriteInt(14)));
        Open();
        Host.Click("molding");
        ShowResult(0, 6, 3, 5);
        Host.Advance(4);
        Assert.Equal((1, "Phiên gần nhất (#128404)"), Read());
        Push("GAMEOVER", static note => note.WriteByte(1).WriteByte(0));
        Host.Advance(1);
        Assert.Equal((2, "Phiên gần nhất (#128405)"), Read());

        (int Bets, string Latest) Read()
        {
            Host.Click("Windows/taixiu/window/history button");
            Host.Advance(0.5);
            int bets = Window.Find("history")!.FindAll<Label>().Count(static label => label.PlainText.StartsWith("#1284", StringComparison.Ordinal));
            Host.PressKey(Key.Escape);
            Host.Advance(0.5);
            Host.Click("trend");
            Host.Advance(0.5);
            string latest = Text("trend board/panel/latest");
            Host.PressKey(Key.Escape);
            Host.Advance(0.5);
            return (bets, latest);
        }
    }

    [Fact]
    public void Who_comes_back_to_a_covered_result_does_not_read_it_in_the_strip()
    {
        phase = "showResult"; // by then the server's list has the new one
        Host.Engine.Get<ILogin>().LoggedIn.Raise(1);
        Host.Advance(1.5);
        Push("GAMEOVER", static note => note.WriteByte(1).WriteByte(0));
        ShowResult(1, 1, 2, 3);
        client.Games.OpenWindow(TaiXiuGame.Info.Id);
        Host.Click("molding");
        Host.Advance(0.6);
        Assert.False(Shown("cell2"));
    }

    [Fact]
    public void A_result_that_is_told_twice_is_uncovered_once()
    {
        Open();
        Push("SELL_GATE", static note => note.WriteByte(5));
        Host.Advance(5);
        ShowResult(0, 6, 3, 5);
        Host.Advance(4);
        ShowResult(0, 6, 3, 5);
        Host.Advance(2);
        Assert.Equal((true, false, "14"), (Shown("wins"), Shown("bowl"), Text("sign/number")));
    }
}
