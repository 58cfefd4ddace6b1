/*
 * Builds a draggable button and a rules window, and decides on each update whether they are
 * offered and whether the button shakes. The flag "can send" links the parts: OnUpdate sets it
 * when the player's hand appears or goes, the AnimationPlayer picks the shaking or resting
 * animation from it, and a click on either button clears it. Both clicks send a command, and the
 * reply is shown as a message or in the rules window.
 */
using System.Numerics;
using static Korval.Engine.Box;

namespace Korval.CardTable;

/// <summary>
/// The button of the event "Vua bài đẹp", in which players let the server rate their hand. It is visible at card tables if
/// the settings contain the command numbers of the event.
/// </summary>
internal sealed class VuaBaiDepController : Component
{
    private const string RulesCommand = "BAIDEP.THELE", NewHandFlag = "can send";

    /// <summary>
    /// The state at the previous update, so that only a change of the hand touches the flag.
    /// Otherwise a click would be undone by the next update.
    /// </summary>
    private bool hadHand;

    public required Node Panel { get; init; }
    public required Popup RulesWindow { get; init; }

    public static Node MakeNode()
    {
        // The lambdas below capture this variable before it is assigned. They run only on later
        // input, when the controller exists.
        VuaBaiDepController controller = null!;
        Label rulesText = new("", TextStyles.Body, Align.Left) { Wrap = true, VerticalAlign = 0 };
        Node node = new("best hand", FillParent,
            Ui.Group("panel", OnCanvas(16, 557, 116, 116), new DragHandle { DragEnded = () => controller.SnapToSide() },
                new AnimationPlayer().Add("rests", StopShaking).Add("calls", Shake, NewHandFlag),
                Ui.Pressable("send", FillParent, () => controller.showBaiDep(), new PressableLook { Radius = 58, HoverRise = 3 },
                    Ui.Picture("picture", AroundPointInParent(58, 50, 50), "badges/place-1"),
                    Ui.NamePlate("name", 58, 81, "Vua bài đẹp")),
                Ui.RoundButton("rules", AroundPointInParent(100, 14, 16), "help", clicked: () => controller.showRule()))
                .Hidden().AssignTo(out Node panel),
            Ui.Dialog("rules window",
                Ui.Window("window", OnCanvas(503, 180, 700, 600), "Thể lệ", null,
                    Ui.ScrollArea("scroll", InParent(34, 56, 632, 510), 0,
                        new Node("theleText", InParent(0, 0, 610, 500), rulesText))),
                hasCloseButton: true, closesOnOutsidePress: true).AssignTo(out Popup rules));
        controller = new() { Panel = panel, RulesWindow = rules };
        return node.With(controller);
    }

    /// <summary>
    /// Empty without a table or if its game has no such command, which hides the panel.
    /// </summary>
    private string Command => Host.Get<SessionData>().table?.Game.BestHandCommand ?? "";

    protected override void OnUpdate(double seconds)
    {
        CommandTable commands = Host.Get<AppUtil>().Settings.Commands;
        Panel.Active = Host.Get<GameRegistry>().Table != null && Command.Length > 0 && commands.Has(Command);
        Panel.Find("rules")!.Active = commands.Has(RulesCommand);

        bool hasHand = (Host.Get<GameRegistry>().Table as TableController)?.HasOwnCards == true;
        if (hasHand != hadHand)
        {
            hadHand = hasHand;
            Panel.Get<AnimationPlayer>()[NewHandFlag] = hasHand; // after each deal the button shakes until the player clicks it
        }
    }

    /// <summary>
    /// Shaking can be interrupted at any angle, so the picture is turned back to 0.
    /// </summary>
    private static IEnumerator<Wait> StopShaking(Node panel)
    {
        yield return panel.Find("picture")!.RotateTo(0, 0.12);
    }

    /// <summary>
    /// Loops without end and stops only when the AnimationPlayer leaves this animation. One round
    /// is five turns of 0.12 seconds, then a pause of 1.5 seconds.
    /// </summary>
    private static IEnumerator<Wait> Shake(Node panel)
    {
        while (true)
        {
            foreach (float angle in (float[])[12, -12, 8, -8, 0])
            {
                yield return panel.Find("picture")!.RotateTo(angle, 0.12);
            }

            yield return 1.5;
        }
    }

    private void showBaiDep()
    {
        Panel.Get<AnimationPlayer>()[NewHandFlag] = false;
        this.Send(new(Command), reply => Host.Get<AppUtil>().ShowMessage(reply.ReadString()));
    }

    private void showRule()
    {
        Panel.Get<AnimationPlayer>()[NewHandFlag] = false;
        // The reply holds a count followed by that many strings, which are joined without a
        // separator.
        this.Send(new(RulesCommand), reply =>
        {
            Label text = RulesWindow.Node.Get<Label>("theleText");
            text.Text = string.Concat(reply.ReadList(reply.ReadInt(), static part => part.ReadString()));
            // The box takes the height of the new text, so that the scroll area covers all of it.
            text.Node.Box = InParent(0, 0, 610, text.PreferredHeight);
            RulesWindow.Open();
        });
    }

    // When the player releases the panel, it moves to the nearer side of the screen.
    private void SnapToSide()
    {
        // Half the width also limits the vertical position, as the panel is square. With a width
        // of 116, a centre at y = 20 moves to 58.
        float halfSize = Panel.Width / 2;
        Vector2 centre = Panel.CanvasPosition;
        Panel.CanvasPosition = new(
            centre.X > (Host.CanvasWidth - halfSize) / 2 ? Host.CanvasWidth - halfSize : halfSize,
            Math.Clamp(centre.Y, halfSize, Host.CanvasHeight - halfSize));
    }
}
