/*
 * Shows what the opened eggs have brought in a row of seven places, which Make creates along with
 * the component. The list of eggs is the only lasting record: Add and MakeRoom change it or the
 * number of visible eggs, and Show then derives the state of each place. MoveUp only animates the
 * change, so it has to follow Show.
 */
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.Games.RedBlack;

/// <summary>What the eggs have brought, the newest at the right, and the place of the next one.</summary>
internal sealed class Marks : Component
{
    private const int Places = 7, BesideTotal = 5;
    private const float Step = 94;
    private readonly List<RedBlackResult> opened = [];
    /// <summary>
    /// Six at first, which leaves the seventh place for the next egg; MakeRoom lowers it to 5.
    /// </summary>
    private int most = Places - 1;

    /// <summary>
    /// The centres of the places run from 84 to 84 + 94 * 6 = 648.
    /// </summary>
    public static Node Make(out Marks marks) => Ui.Group("marks", All, [.. Enumerable.Range(0, Places).Select(static place => Place(84 + Step * place))]).With(marks = new()).Hidden();

    private static Node Place(float x) => Ui.Group("place", InDisc(x, 511, 35),
        Ui.Surface("empty", InDisc(35, 35, 27), new Surface("#8012040C", 27) { Line = "#40FFFFFF", LineWidth = 1.5f }),
        Ui.Picture("next", InDisc(35, 35, 32), "eggs-red-black/place-next", null, false, Ui.Text("?", Mid(32, 43).Inside, "?", new(30, Weight.ExtraBold, Palette.Gold2))),
        Ui.Picture("mark", All, "eggs-red-black/mark-red"),
        Ui.Text("text", Mid(35, 91, 90).Inside, "", new(19, Weight.ExtraBold, Palette.Gold2)));

    public int Count => opened.Count;

    protected override void OnEnable() => Show();

    public void Add(RedBlackResult egg)
    {
        opened.Add(egg);
        Show();
        // Show fills the places from the left, so the newest of 4 eggs is at index 3. From the 6th
        // egg on it stays at index 5, which holds as long as six eggs may be visible.
        Node mark = Node.Children[Math.Min(opened.Count, Places - 1) - 1].Find("mark")!;
        mark.ZoomFrom(0.5f, 0.22);
        MoveUp(opened.Count >= Places ? 1 : 0);
    }

    /// <summary>The right half belongs to the total from now on: the last ones are seen beside it.</summary>
    public void MakeRoom()
    {
        int before = Math.Min(opened.Count, most);
        most = BesideTotal;
        Show();
        MoveUp(before - most);
    }

    private void MoveUp(int places)
    {
        if (places > 0)
        {
            // Starts one Step to the right per place, where the eggs were seen before, and ends at
            // no offset.
            Node.Lift = new(places * Step, 0);
            Node.LiftTo(default, 0.18).With(Ease.CubicOut);
        }
    }

    private void Show()
    {
        RedBlackResult[] seen = [.. opened.TakeLast(most)];
        bool goesOn = !opened.Exists(static egg => egg.IsBlack);
        for (int i = 0; i < Places; i++)
        {
            Node place = Node.Children[i], next = place.Find("next")!;
            place.Find("empty")!.Active = i > seen.Length || i == seen.Length && !goesOn;
            place.Find("mark")!.Active = place.Find("text")!.Active = i < seen.Length;
            next.Active = i == seen.Length && goesOn;
            if (next.Active)
            {
                // Show can run while an earlier pulse is under way, so the zoom starts again from
                // 1.
                next.Zoom = 1;
                next.ZoomTo(1.1f, 0.5).With(Ease.QuadInOut, loops: -1, backAndForth: true);
            }

            if (i < seen.Length)
            {
                place.Get<Picture>("mark").Name = seen[i].IsBlack ? "eggs-red-black/mark-black" : "eggs-red-black/mark-red";
                Label text = place.Get<Label>("text");
                (text.Text, text.Colour) = seen[i].IsBlack ? ("Hết", Palette.Rose) : ($"{seen[i].GoldBonus:N0}", Palette.Gold2);
            }
        }
    }
}
