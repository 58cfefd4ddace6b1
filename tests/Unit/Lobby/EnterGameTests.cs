using Korval.Common;
using Korval.Look;

namespace Korval.Tests.Lobby;

public sealed class EnterGameTests : LobbyFixture
{
    public EnterGameTests() => Host.Engine.Scenes.Add("Bird", static () => new("bird", Box.FillParent, Ui.Button("back", Box.On(600, 320, 500, 80), "Về")));

    [Theory]
    [InlineData("Bird", 0, true, true)]
    [InlineData("Bird", 2, true, false)] // has been through the guide
    [InlineData("SlotMachineScene", 0, false, false)] // has something of its own to say
    [InlineData("Elsewhere", 0, false, false)]
    public void A_tip_passes_over_a_large_game_and_leads_newcomers_to_the_guide(string scene, int needGuide, bool tip, bool guide)
    {
        bool guided = false;
        Host.Engine.Get<ScreenOpener>().Add(Door.FirstGuide, () => guided = true);
        Host.Engine.Preferences.Set("needGuide", needGuide);
        GoTo(scene);
        Node overlay = Host.Find("enter game");
        Assert.Equal(tip, overlay.Active);
        Host.Advance(1);
        Assert.Equal(tip, overlay.Find("tip")!.ActiveInTree);
        Host.Advance(1.6);
        Assert.Equal((false, guide), (overlay.Active, guided));
        GoTo(scene); // the game begins anew
        Assert.False(overlay.Active);
    }

    [Fact]
    public void The_tip_passes_once_for_each_game_and_newcomers_are_led_to_the_guide_each_time()
    {
        Host.Engine.Scenes.Add("Fish", static () => new("fish", Box.FillParent));
        int guided = 0;
        Host.Engine.Get<ScreenOpener>().Add(Door.FirstGuide, () => guided++);
        foreach ((string scene, bool tip) in new[] { ("Bird", true), ("Fish", true), ("Bird", false) })
        {
            GoTo(scene);
            Assert.Equal(tip, Host.Find("enter game").Active);
            Host.Advance(3);
            GoTo("Elsewhere");
        }

        Assert.Equal(3, guided);
    }

    [Fact]
    public void A_press_is_enough_to_go_on_and_reaches_nothing_in_the_game()
    {
        GoTo("Bird");
        Node button = Host.Find("bird/back");
        button.Get<Button>().Clicked = static () => Assert.Fail("Nobody has seen it yet.");
        Host.ClickAt(button.ToCanvasPoint(button.Size / 2));
        Assert.True(Host.Engine.Input.CanReach(button));
    }

    [Fact]
    public void Who_leaves_the_game_at_once_is_not_led_anywhere()
    {
        Host.Engine.Get<ScreenOpener>().Add(Door.FirstGuide, static () => Assert.Fail("The guide belongs to the game."));
        GoTo("Bird");
        Host.Advance(1);
        GoTo("Elsewhere");
        Host.Advance(3);
    }
}
