/*
 * Plays one scripted match on a single simulated host and measures the drawing at three stages,
 * each of which builds on the table that the earlier ones left. The clock advances between stages
 * so that the motion of one does not count in the next.
 */
using Korval.CardTable;
using Korval.Engine;
using Korval.Games.TienLen;
using Korval.Kit;

namespace Korval.Bench;

/// <summary>Measures frames of a full card table: during the deal, while nothing moves, and with many cards that flip in the air.</summary>
internal static class TableBench
{
    private const int FlippingCardCount = 30, DealFrameCount = 45;

    public static void Run()
    {
        using TestClient client = new(options: new() { Log = new() });
        client.LogIn();
        TienLenGame.Add(client.Host.Engine);
        TableScript table = new(client, 0, new(0, "maytrang", 1_234_567), new(1, "tom", 100), new(2, "cua", 100), new(3, "oc", 100));
        table.OpenTable("TLMN");
        client.Host.Advance(2);
        // The match starts in the callback, not before the call, so that the deal belongs to the
        // measurement.
        FrameBench.MeasureIncrementalDrawing("full deal", client.Host, DealFrameCount, () =>
            table.StartMatch(new(0, 1, [.. Enumerable.Range(0, 13)]), new(1, 1) { Count = 13 }, new(2, 1) { Count = 13 }, new(3, 1) { Count = 13 }));
        client.Host.Advance(1.5);
        table.PlayCards(1, 20, 21, 22, 23);
        table.SetTurn(0, 600);
        client.Host.Advance(2);
        FrameBench.MeasureIncrementalDrawing("idle table", client.Host);
        for (int i = 0; i < FlippingCardCount; i++)
        {
            // Codes 13 to 42 stay clear of the hand's 0 to 12. The remainder scatters the heights
            // between 200 and 499: card 6 gets 318 % 300 = 18, so y is 218.
            Node card = CardView.MakeNode(13 + i, CardPosition.At(100 + 45 * i, 200 + i * 53 % 300, 80));
            client.Host.Find("air").Add(card);
            card.FlipTo(360, 1.5).With(Ease.Linear, loops: -1);
            card.RotateBy(360, 4).With(Ease.Linear, loops: -1);
        }

        FrameBench.MeasureIncrementalDrawing("flipping cards", client.Host);
        FrameBench.CompareWithSkia("flipping cards", client.Host);
    }
}
