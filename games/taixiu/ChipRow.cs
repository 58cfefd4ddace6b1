/*
 * Builds a row of pressable chip pictures from one table of values and picture names. A click only
 * reports the chip's value to the callback; the highlight changes when ShowSelection is called.
 */
using Korval.MiniGames;
using static Korval.Engine.Box;

namespace Korval.Games.TaiXiu;

/// <summary>The chips below the sides. A click on a chip enters its value as the amount of a bet.</summary>
internal sealed class ChipRow : Component
{
    private static readonly (int Gold, string Name)[] chips =
    [
        (1_000, "1k"), (5_000, "5k"), (10_000, "10k"), (50_000, "50k"), (100_000, "100k"),
        (500_000, "500k"), (1_000_000, "1m"), (5_000_000, "5m"), (10_000_000, "10m"),
    ];

    private readonly Picture[] pictures = new Picture[chips.Length];

    public static Node MakeNode(Action<int> onClicked)
    {
        ChipRow row = new();
        Node node = new("stakes", FillParent, row);
        for (int i = 0; i < chips.Length; i++)
        {
            // Copied per pass because the click handler runs after the loop, when i is already
            // past the last chip.
            int gold = chips[i].Gold;
            PressableLook look = new() { HoverRise = 4, Radius = 47 };
            Node picture = Ui.Picture("chip", FillParent, "feast/chip-" + chips[i].Name)
                .With(new SmallWindowZoom { Factor = 1.28f }).AssignTo(out row.pictures[i]);
            // Centres are 94 apart, twice the radius, so neighbours touch without overlapping.
            Box box = AroundPointInParent(80 + i * 94, 553, 47);
            node.Add(Ui.Pressable("chip" + i, box, () => onClicked(gold), look, picture).WithClickSound("sl7_click"));
        }

        return node;
    }

    public void ShowSelection(int? selectedChip)
    {
        for (int i = 0; i < chips.Length; i++)
        {
            (int gold, string name) = chips[i];
            // Null equals no chip value, so it removes every highlight.
            pictures[i].Name = $"feast/chip-{name}{(gold == selectedChip ? "-selected" : "")}";
        }
    }
}
