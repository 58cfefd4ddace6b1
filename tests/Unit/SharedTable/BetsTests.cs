/*
 * Tests the chips, the bet panel and the card rows of a table on their own, without a game. Each
 * test shows the parts on the host, keeps the components that AssignTo hands out, calls them
 * directly or through the pointer, and advances time to look at states during and after an
 * animation. The recurring rule is that amounts and card codes change at once, while the picture
 * follows later.
 */
using System.Numerics;
using Korval.CardTable;
using Korval.Look;

namespace Korval.Tests.SharedTable;

/// <summary>Tests of bets, pot, bet panel and card rows without a table.</summary>
public sealed class BetsTests : IDisposable
{
    private readonly TestClient client = new();

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;

    [Fact]
    public void The_pot_shows_its_amount_when_the_bets_have_arrived()
    {
        Bet[] bets = new Bet[3];
        Host.Show(new("bets", Box.FillParent,
            Bet.MakeNode("bet0", new(400, 700)).AssignTo(out bets[0]), Bet.MakeNode("bet1", new(1200, 300, Align.Right)).AssignTo(out bets[1]), Bet.MakeNode("bet2", new(300, 300)).AssignTo(out bets[2]),
            Pot.MakeNode("pot", 853, 444).AssignTo(out Pot pot)));
        Host.RunFrame();
        bets[0].Show(300, new Vector2(100, 100));
        // The second call replaces the 300 while its chips still fly. The pot therefore collects
        // 500 + 700 = 1,200 and not 1,500.
        bets[0].Show(500);
        bets[1].Show(700);
        pot.CollectBets(bets);
        Host.Advance(0.45);
        // The amounts have already moved to the pot, but its heap stays hidden until the chips
        // land, which happens within the next quarter of a second.
        Assert.Equal((1200L, 0L, false), (pot.Amount, bets[0].Amount, Host.Find("pot/heap").Active));
        Host.Advance(0.25);
        Assert.Equal("1,200", Host.Find("pot/heap").Get<Label>("amount").Text);

        pot.PayWinner(1000, bets[1].Centre);
        Host.Advance(0.7);
        Assert.Equal(200, pot.Amount);
        // The chips paid out are the pot's last child, and they end at the winner's bet.
        Assert.Equal(bets[1].Centre, pot.Node.Children[^1].CanvasPosition);

        pot.PayWinner(200, bets[2].Centre); // the next match begins before the chips land
        bets[0].Show(50);
        bets[0].FlyAway(default);
        pot.Clear();
        bets[0].Clear();
        Host.Advance(1);
        // Clearing must also remove chips in flight, so one child is left in the pot and one in
        // the bet.
        Assert.Equal((1, 1, 0L), (pot.Node.Children.Count, bets[0].Node.Children.Count, pot.Amount));
    }

    [Fact]
    public void The_bet_panel_changes_the_amount_in_steps_up_to_the_maximum()
    {
        List<long> sentAmounts = [];
        Host.Show(new("panels", Box.FillParent, BetPanel.MakeNode("panel", "Tố thêm").AssignTo(out BetPanel panel)));
        panel.Sent = sentAmounts.Add;
        // The arguments are the minimum, the maximum, the step and the starting amount.
        panel.Open(200, 1_150, 100, 900);
        Host.Advance(0.5);
        List<long> amounts = [];
        foreach (string button in (string[])["more", "more", "more", "less", "less"])
        {
            Host.Find("panel/" + button).Get<Button>().Click();
            amounts.Add(panel.Amount);
        }

        // From 1,100 a whole step would pass the maximum, so the amount stops at 1,150. Going down
        // leads back to the whole step 1,100, not to 1,050.
        Assert.Equal([1_000, 1_100, 1_150, 1_100, 1_000], amounts);
        Assert.True(Host.Find("panel/more").Get<Button>().Usable);

        panel.Open(200, 1_140, 100);
        Vector2 sliderCentre = TestHost.GetCentre(Host.Find("panel/slider"));
        Host.Drag(sliderCentre, sliderCentre + new Vector2(400, 0)); // beyond the end of the slider
        Assert.Equal(1_140, panel.Amount);
        Host.Drag(sliderCentre, sliderCentre - new Vector2(400, 0));
        Assert.Equal(200, panel.Amount);
        panel.Open(200, 1_150, 100, 900);

        Host.Engine.Input.Press(TestHost.GetCentre(Host.Find("panel/less"))); // while the button is held, the amount changes until it reaches the minimum
        Host.Advance(3);
        Host.Engine.Input.Release(TestHost.GetCentre(Host.Find("panel/less")));
        Host.RunFrame();
        // At the minimum the button turns itself off, which also ends the repetition while it is
        // held.
        Assert.Equal((200, false), (panel.Amount, Host.Find("panel/less").Get<Button>().Usable));
        Vector2 moreButtonCentre = TestHost.GetCentre(Host.Find("panel/more"));
        Host.Engine.Input.Press(moreButtonCentre);
        Host.Engine.Input.Move(moreButtonCentre + new Vector2(0, 100)); // the amount changes only while the pointer is on the button
        Host.Advance(3);
        Host.Engine.Input.Release(moreButtonCentre + new Vector2(0, 100));
        Host.RunFrame();
        Assert.Equal(200, panel.Amount);

        panel.Open(100, 1_180, 100);
        // 98 % of the way from 100 to 1,180 is about 1,158, which becomes the whole step 1,100.
        Host.Find("panel/slider").Get<Slider>().Value = 0.98f;
        Assert.Equal(1_100, panel.Amount); // only the end of the slider selects the maximum, which is not a whole number of steps

        panel.Open(100, 900_000_000_000, 100, 500_000_000_100); // the slider is too coarse for such amounts
        // The slider's value is a float with about seven digits. An amount read back from it would
        // lose the final 100, so the panel must keep the exact number itself.
        Assert.Equal(500_000_000_100, panel.Amount);
        Host.Click("panel/send");
        // The panel closes with the first click, and the second must not send the bet again.
        Host.Click("panel/send");
        Assert.Equal([500_000_000_100], sentAmounts);
        Host.Advance(0.05);
        panel.Open(100, 200, 100); // the panel is still closing
        Host.Advance(0.5);
        // Opening has to cancel the closing animation, or the panel would fade out and vanish
        // although it is in use.
        Assert.Equal((true, 1), (panel.Node.Active, panel.Node.Alpha));
        panel.Close();
        Host.Advance(0.5);
        Assert.False(panel.Node.Active);
    }

    [Fact]
    public void A_card_row_already_contains_cards_that_are_still_flying_in()
    {
        CardRow row = new() { Layout = CardLayouts.StartingAt(1000, 300, 80, -60), IsFirstCardInFront = true };
        Host.Show(CardRow.MakeNode("row", row));
        row.PlaceCards([3, Cards.FaceDownCard]);
        row.Add([7, 9], _ => CardPosition.At(0, 0, 80), turnsFaceUp: true);
        Assert.Equal([3, Cards.FaceDownCard, 7, 9], row.Codes);
        // Reveal gives the code of each card in order: the face-down one becomes 5 and the others
        // stay.
        row.Reveal([3, 5, 7, 9]);
        Assert.NotNull(row.RemoveCard(7));
        // The card leaves the row at once, so removing it a second time finds nothing.
        Assert.Null(row.RemoveCard(7));
        Host.Advance(1);
        Assert.Equal([3, 5, 9], row.Codes);
        // Cards stand 60 apart to the left from 1000. Once 7 is gone, 9 closes the gap and moves
        // from 820 to 880. The first card is in front and thus the last child, so the positions
        // ascend.
        Assert.Equal([880, 940, 1000], row.Node.Children.Select(card => MathF.Round(card.X - 40))); // later cards are behind
        Assert.All(row.Node.Children, card => Assert.False(card.ShowsBack));
    }
}
