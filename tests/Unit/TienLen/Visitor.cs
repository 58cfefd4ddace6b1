using Korval.Games.TienLen;
using Korval.Tests.SharedTable;

namespace Korval.Tests.TienLen;

internal sealed class Visitor(TestClient client, string name, bool secondBoard = false)
    : TableVisitor(client, name, TienLenGame.Info, host => TienLenGame.Add(host, secondBoard))
{
    /// <summary>On his turn he tries one card after the other, as a beginner does, and passes when none will do.</summary>
    public IEnumerable<double> Play()
    {
        while (true)
        {
            yield return 0.2;
            if (Table?.CurrentState?.name != "turn")
            {
                continue;
            }

            int before = Hand.Cards.Count;
            for (int i = 0; i < Hand.Cards.Count && Hand.Cards.Count == before; i++)
            {
                Client.Host.ClickAt(TestHost.MiddleOf(Hand.Cards[i].Node) - new System.Numerics.Vector2(40, 0));
                yield return 0.15;
                PressIfThere("fire");
                yield return 0.15;
                Hand.ClearSelection();
            }

            if (Hand.Cards.Count == before && Table?.CurrentState?.name == "turn")
            {
                PressIfThere("pass");
            }
        }
    }

    // The turn can have ended since he looked.
    private void PressIfThere(string button)
    {
        if (Client.Host.Engine.Input.CanReach(Client.Host.Find(button)))
        {
            Client.Host.Click(button);
        }
    }
}
