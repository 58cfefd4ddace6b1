using Korval.Games.TienLen;
using Korval.Tests.SharedTable;

namespace Korval.Tests.TienLen;

/// <summary>A client that plays Tiến Lên at the practice server's tables.</summary>
internal sealed class TienLenPlayer(TestClient client, string name, bool usesSecondBoard = false)
    : TablePlayer(client, name, TienLenGame.Info, host => TienLenGame.Add(host, usesSecondBoard))
{
    /// <summary>In each turn, tries one card after the other and passes if the server accepts none. Yields the seconds until the next step.</summary>
    public IEnumerable<double> Play()
    {
        while (true)
        {
            yield return 0.2;
            if (Table?.CurrentState?.name != "turn")
            {
                continue;
            }

            int cardCount = Hand.Cards.Count;
            for (int i = 0; i < Hand.Cards.Count && Hand.Cards.Count == cardCount; i++)
            {
                Client.Host.ClickAt(TestHost.GetCentre(Hand.Cards[i].Node) - new System.Numerics.Vector2(40, 0));
                yield return 0.15;
                ClickIfReachable("fire");
                yield return 0.15;
                Hand.ClearSelection();
            }

            if (Hand.Cards.Count == cardCount && Table?.CurrentState?.name == "turn")
            {
                ClickIfReachable("pass");
            }
        }
    }

    // The turn may have ended since the last check.
    private void ClickIfReachable(string button)
    {
        if (Client.Host.Engine.Input.IsReachable(Client.Host.Find(button)))
        {
            Client.Host.Click(button);
        }
    }
}
