/*
 * Shows the server's count for each face as a bar chart. Panel builds bars, labels and pictures
 * once and stores the changing ones in the component. Each time the component is enabled, it
 * empties the chart, requests the counts and passes them to Show, which sets the bars.
 */
using Korval.MiniGames;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.Feast;

/// <summary>How often each face has come in the last hundred rounds.</summary>
internal sealed class HundredRounds : Component
{
    /// <summary>
    /// Foot is the y of the bars' lower edge, so the tallest bar reaches from 400 up to 150.
    /// </summary>
    private const float Tall = 250, Foot = 400;
    private readonly Node[] bars = new Node[Face.Count];
    private readonly Label[] numbers = new Label[Face.Count];
    private Waiting waiting = null!;

    public static GamePanel Panel()
    {
        HundredRounds rounds = new();
        Node board = new("board", In(0, 0, 788, 560), rounds);
        for (int i = 0; i < Face.Count; i++)
        {
            float x = 94 + i * 120;
            board.Add(Ui.Surface("bar" + i, In(x - 30, Foot - Tall, 60, Tall), new Surface(Palette.GoldFace, 12),
                Ui.Text("times", TextPlace.Mid(30, -12).Inside, "", new(28, Weight.ExtraBold, Palette.GoldText)).As(out rounds.numbers[i])).As(out rounds.bars[i]));
            board.Add(Ui.Picture("face", InDisc(x, Foot + 56, 44), "feast/icon-" + Face.All[i].Picture));
            board.Add(Ui.Text("name", TextPlace.Mid(x, Foot + 130).Inside, Face.All[i].Name, new(21, Weight.Bold, SKColors.White)));
        }

        board.Add(Waiting.Make(InDisc(394, Foot - Tall / 2, 30)).As(out rounds.waiting));
        return new("hundred rounds", "chart", "100 phiên gần đây", board) { Height = 580 };
    }

    protected override void OnEnable()
    {
        // Removes the counts of the last visit while the new ones load.
        Show([]);
        // The answer starts with the number of counts.
        this.Load(waiting, new("BAUCUA.REPORT"), answer => Show(answer.ReadList(answer.ReadInt(), static times => times.ReadInt())));
    }

    // Further figures than faces have no place here.
    private void Show(IReadOnlyList<int> times)
    {
        // Max fails on an empty sequence, hence DefaultIfEmpty. The minimum of 1 prevents a
        // division by zero.
        int most = Math.Max(1, times.Take(Face.Count).DefaultIfEmpty().Max());
        for (int i = 0; i < Face.Count; i++)
        {
            int number = i < times.Count ? Math.Max(0, times[i]) : 0;
            // With a highest count of 60, a count of 30 gives 12 + 238 * 30 / 60 = 131. A count of
            // 0 keeps a stub of 12.
            float height = 12 + (Tall - 12) * number / most;
            bars[i].Active = i < times.Count;
            bars[i].Box = In(bars[i].Box.X, Foot - height, 60, height);
            numbers[i].Text = i < times.Count ? $"{times[i]}" : "";
        }
    }
}
