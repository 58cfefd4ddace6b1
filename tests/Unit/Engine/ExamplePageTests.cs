/*
 * Plays one visit to the example page: a gift code is rejected, the same code is accepted on the
 * second try, and the page is destroyed while a request is pending. The steps share one page and
 * build on each other.
 */
using Korval.Look;
using Korval.Look.Sheet;

namespace Korval.Tests.Engine;

public sealed class ExamplePageTests : IDisposable
{
    private readonly TestHost host = new();

    public void Dispose() => host.Dispose();

    [Fact]
    public void A_gift_code_can_be_sent_again_after_an_error()
    {
        Node page = host.Show(ExamplePage.MakeNode());
        host.EnterText("code", "KV<b>2026");
        host.Click("collect");
        host.Click("collect"); // ignored while the button waits for the reply
        host.AdvanceUntil(() => page.Get<Label>("error").Text == "Mã không hợp lệ.");

        host.PressKey(Key.Enter);
        host.AdvanceUntil(() => page.Get<CountUp>("balance/amount").Amount == 1_734_567);
        // Amount can reach its final value before the label shows it, so the label gets another
        // second.
        host.Advance(1);
        Assert.Equal("1,734,567", page.Get<Label>("balance/amount").Text);
        Node row = Assert.Single(page.Find("rows/content")!.Children);
        Assert.Equal("KV<b>2026", row.Get<Label>("code").PlainText);

        host.EnterText("code", "TET");
        host.Click("collect"); // the page is destroyed before the reply arrives
        page.Destroy();
        host.Advance(2);
        Assert.Equal(0, host.OwnedObjectAndTweenCount);
    }
}
