using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Games.RedBlack;

/// <summary>What the eggs have brought, the newest at the right, and the place of the next one.</summary>
internal sealed class EggResultRow : Component
{
    private const int SlotCount = 7, MaxResultsNextToTotal = 5;
    private const float SlotSpacing = 94;
    private readonly List<RedBlackResult> results = [];
    private int maxVisible = SlotCount - 1;

    public static Node Make(out EggResultRow eggResults) => Ui.Group("marks", FillParent, [.. Enumerable.Range(0, SlotCount).Select(static place => MakeSlot(84 + SlotSpacing * place))]).With(eggResults = new()).Hidden();

    private static Node MakeSlot(float x) => Ui.Group("place", AroundPointInParent(x, 511, 35),
        Ui.Surface("empty", AroundPointInParent(35, 35, 27), new Surface("#8012040C", 27) { Line = "#40FFFFFF", LineWidth = 1.5f }),
        Ui.Picture("next", AroundPointInParent(35, 35, 32), "eggs-red-black/place-next", null, false, Ui.Text("?", Centre(32, 43).InParent, "?", new(30, FontWeight.ExtraBold, Palette.Gold2))),
        Ui.Picture("mark", FillParent, "eggs-red-black/mark-red"),
        Ui.Text("text", Centre(35, 91, 90).InParent, "", new(19, FontWeight.ExtraBold, Palette.Gold2)));

    public int Count => results.Count;

    protected override void OnEnable() => Show();

    public void Add(RedBlackResult result)
    {
        results.Add(result);
        Show();
        Node mark = Node.Children[Math.Min(results.Count, SlotCount - 1) - 1].Find("mark")!;
        mark.ZoomFrom(0.5f, 0.22);
        SlideLeft(results.Count >= SlotCount ? 1 : 0);
    }

    /// <summary>The right half belongs to the total from now on: the last ones are seen beside it.</summary>
    public void MakeRoomForTotal()
    {
        int before = Math.Min(results.Count, maxVisible);
        maxVisible = MaxResultsNextToTotal;
        Show();
        SlideLeft(before - maxVisible);
    }

    private void SlideLeft(int slotCount)
    {
        if (slotCount > 0)
        {
            Node.DrawOffset = new(slotCount * SlotSpacing, 0);
            Node.OffsetTo(default, 0.18).With(Ease.CubicOut);
        }
    }

    private void Show()
    {
        RedBlackResult[] seen = [.. results.TakeLast(maxVisible)];
        bool goesOn = !results.Exists(static egg => egg.IsBlack);
        for (int i = 0; i < SlotCount; i++)
        {
            Node place = Node.Children[i], next = place.Find("next")!;
            place.Find("empty")!.Active = i > seen.Length || i == seen.Length && !goesOn;
            place.Find("mark")!.Active = place.Find("text")!.Active = i < seen.Length;
            next.Active = i == seen.Length && goesOn;
            if (next.Active)
            {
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
