/*
 * Opens and closes the wheel of small games with short animations. OnCreated registers Open as a
 * door and gives the scrim, the close button and the game buttons their click handlers; pressing a
 * game closes the wheel and then opens that game by its key. Open and Close share isOpen, which
 * also decides whether the node stays active once the closing animation ends.
 */
namespace Korval.Boot.Overlays;

/// <summary>The wheel of small games, each of which opens in a window over the present screen.</summary>
internal sealed class MiniGameLauncher : Component
{
    private const double Grows = 0.5, Shrinks = 0.2, ButtonMoves = 0.2;

    private bool isOpen;

    private Node Ring => Node.Find("ring")!;
    private Node CloseButton => Node.Find("close")!;

    protected override void OnCreated()
    {
        Host.Get<Doors>().Add(Door.MiniGames, Open);
        Node.Get<Cover>("scrim").Clicked = Close;
        Node.Get<Button>("close").Clicked = Close;
        foreach ((string key, Node game) in MiniGameLauncherLook.Games(Node))
        {
            game.Get<Button>().Clicked = () =>
            {
                Close();
                Host.Get<GameRegistry>().Open(key);
            };
        }
    }

    public void Open()
    {
        Node.Active = isOpen = true;
        Node.Locked = false;
        Node.ToFront();
        Node.Find("scrim")!.FadeTo(1, ButtonMoves);
        Ring.Scale = new(0.01f);
        Ring.ScaleTo(1, Grows).With(Ease.BackOut);

        // It is the button that was pressed, on its way from the edge.
        CloseButton.CanvasPosition = MiniGameLauncherLook.ButtonAtEdge;
        CloseButton.Scale = new(MiniGameLauncherLook.SizeAtEdge);
        CloseButton.MoveOnCanvasTo(MiniGameLauncherLook.Centre, ButtonMoves);
        CloseButton.ScaleTo(1, ButtonMoves);
    }

    private void Close()
    {
        if (!isOpen)
        {
            return;
        }

        isOpen = false;
        Node.Locked = true;
        Node.Find("scrim")!.FadeTo(0, Shrinks);
        Ring.ScaleTo(0.01f, Shrinks);
        CloseButton.ScaleTo(MiniGameLauncherLook.SizeAtEdge, Shrinks);
        // The flag is read when the move ends, not when it starts: if Open ran within these 0.2
        // seconds, isOpen is true again and the wheel stays active.
        CloseButton.MoveOnCanvasTo(MiniGameLauncherLook.ButtonAtEdge, Shrinks).Then(() => Node.Active = isOpen);
    }
}
