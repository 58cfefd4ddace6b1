/*
 * Tests the "enter game" overlay, which covers a full-screen game with a tip and afterwards opens
 * the first guide. The tests register small scenes, move between them with GoTo and put their own
 * action behind Door.FirstGuide to see whether the guide opens. GoTo advances 0.1 seconds itself,
 * so the tip's time is already running when it returns.
 */
using Korval.Common;
using Korval.Look;

namespace Korval.Tests.Lobby;

public sealed class EnterGameTests : LobbyFixture
{
    public EnterGameTests() => Host.Engine.Scenes.Add("Bird", static () => new("bird", Box.FillParent, Ui.Button("back", Box.OnCanvas(600, 320, 500, 80), "Về")));

    [Theory]
    [InlineData("Bird", 0, true, true)]
    [InlineData("Bird", 2, true, false)] // the player has already seen the guide
    [InlineData("SlotMachineScene", 0, false, false)] // a slot machine without a tip
    [InlineData("Elsewhere", 0, false, false)]
    public void Entering_a_full_screen_game_shows_a_tip_and_then_the_guide(string scene, int needGuide, bool showsTip, bool showsGuide)
    {
        int guideCount = 0;
        Host.Engine.Get<ScreenOpener>().Add(Door.FirstGuide, () => guideCount++);
        Host.Engine.Preferences.Set("needGuide", needGuide);
        GoTo(scene);
        Node overlay = Host.Find("enter game");
        Assert.Equal(showsTip, overlay.Active);
        Host.Advance(1);
        Assert.Equal(showsTip, overlay.Find("tip")!.ActiveInTree);
        // The tip is still visible after 1.1 seconds and must be gone after 2.7; the guide may
        // open only then.
        Host.Advance(1.6);
        Assert.Equal((false, showsGuide ? 1 : 0), (overlay.Active, guideCount));
        GoTo(scene); // the game restarts
        Assert.Equal((false, showsGuide ? 1 : 0), (overlay.Active, guideCount));
    }

    [Fact]
    public void A_game_shows_a_tip_once_but_the_guide_on_every_visit()
    {
        Host.Engine.Scenes.Add("Fish", static () => new("fish", Box.FillParent));
        int guideCount = 0;
        Host.Engine.Get<ScreenOpener>().Add(Door.FirstGuide, () => guideCount++);
        // The last entry returns to Bird after another game. Its tip is remembered across scenes
        // and stays away, but the guide opens for the third time.
        foreach ((string scene, bool showsTip) in new[] { ("Bird", true), ("Fish", true), ("Bird", false) })
        {
            GoTo(scene);
            Assert.Equal(showsTip, Host.Find("enter game").Active);
            Host.Advance(3);
            GoTo("Elsewhere");
        }

        Assert.Equal(3, guideCount);
    }

    [Fact]
    public void A_click_closes_the_tip_without_reaching_the_game()
    {
        GoTo("Bird");
        Node button = Host.Find("bird/back");
        button.Get<Button>().Clicked = static () => Assert.Fail("The click has reached the button behind the tip.");
        // The click aims at the centre of the covered button. The overlay has to take it and
        // disappear, which the reachability check then confirms.
        Host.ClickAt(button.ToCanvasPoint(button.Size / 2));
        Assert.True(Host.Engine.Input.IsReachable(button));
    }

    [Fact]
    public void Leaving_a_game_during_its_tip_cancels_the_guide()
    {
        Host.Engine.Get<ScreenOpener>().Add(Door.FirstGuide, static () => Assert.Fail("The guide belongs to the game."));
        GoTo("Bird");
        Host.Advance(1);
        GoTo("Elsewhere");
        // This goes well past the end of the tip, so a guide that was still pending would open and
        // fail the test.
        Host.Advance(3);
    }
}
