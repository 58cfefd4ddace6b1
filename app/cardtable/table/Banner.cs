using System.Numerics;
using static Korval.Engine.Box;

namespace Korval.CardTable;

/// <summary>
/// The ribbon that calls out a special hand. It jumps up in the middle of the table, then makes way for the cards that it
/// speaks of. A hand that ends the match needs no room for further cards: it stays there in full size.
/// </summary>
public sealed class Banner : Component
{
    private const double Stays = 3, Announces = 0.8;
    private const float AwayFromCards = -190, AwayScale = 0.68f, GreatScale = 1.5f;
    private Routine? moving, staying;
    private Vector2 home;
    private Node rays = null!;
    private Label title = null!;
    private Tag more = null!;

    public static Node Make()
    {
        Banner banner = new();
        return new Node("banner", On(603, 420 - 51, 500, 500 * 140 / 600f), banner,
            new Node("rays", InDisc(250, 56, 250), Rays.Bright()).As(out banner.rays),
            new Node("ribbon", All, new Picture("effects/ribbon")),
            Ui.Text("title", TextPlace.Mid(250, 0.44f * 116.7f + 17, 300).Inside, "", Texts.WindowTitle.Sized(47)).As(out banner.title),
            new Node("detail", In(200, 112, 100, 48), new Tag { TextSize = 26 }, new Node("title", All, new Label("", Texts.Name))).Hidden().As(out banner.more)).Hidden();
    }

    protected override void OnCreated() => home = Node.Position;

    /// <summary>A hand that is called out while another one still stands there takes its place, and goes when that one would have gone.</summary>
    public void Call(string text, bool endsMatch = false)
    {
        moving?.Stop();
        title.Text = text;
        more.Node.Active = false;
        Node.Active = true;
        moving = UntilDisabled.Run(Move(endsMatch));
        if (staying is not { Done: false })
        {
            staying = UntilDisabled.After(Stays, Hide);
        }
    }

    /// <summary>Says more of the hand, below the ribbon, as long as that stands there.</summary>
    public void Explain(string detail)
    {
        if (Node.Active && detail.Length > 0)
        {
            more.Show(detail, TagColour.Gold);
        }
    }

    public void Hide()
    {
        staying?.Stop();
        Node.FadeFromTable();
    }

    private IEnumerator<Wait> Move(bool endsMatch)
    {
        Node.StopTweens();
        Node.Position = home;
        (Node.Scale, Node.Alpha) = (new(0.3f), 1);
        Node.ScaleTo(endsMatch ? GreatScale : 1, 0.35).With(Ease.BackOut);
        rays.Alpha = 0.9f;
        rays.RotateBy(60, Announces + 0.25).With(Ease.Linear);
        rays.FadeTo(0, 0.35).With(Ease.QuadIn, delay: Announces - 0.1);
        if (endsMatch)
        {
            yield break;
        }

        yield return Announces;
        Node.MoveTo(home + new Vector2(0, AwayFromCards), 0.25).With(Ease.CubicOut);
        Node.ScaleTo(AwayScale, 0.25).With(Ease.CubicOut);
    }
}
