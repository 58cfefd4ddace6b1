/*
 * Prepares pictures of the component sheet, the motion sheet, the sound page and the example page.
 * Each entry shows one page, drives it with text and clicks where needed, and advances the host's
 * time to the moment of the picture.
 */
using Korval.Engine;
using Korval.Kit;
using Korval.Look.Sheet;

namespace Korval.Screens;

internal static class ComponentSheetGallery
{
    public static readonly GalleryEntry[] Entries =
    [
        new("sheet", client =>
        {
            client.Host.Show(ComponentSheet.MakeNode());
            client.Host.EnterText("login/name", "maytrang");
            client.Host.Find("login/password").Get<TextField>().Text = "matkhau1";
            client.Host.Advance(0.5);
        }),
        new("sheet-motion", client =>
        {
            client.Host.Show(MotionSheet.MakeNode());
            client.Host.Click("counting/count");
            client.Host.Advance(1.2);
        }),
        new("sheet-sounds", client => client.Host.Show(SoundPage.MakeNode())),
        new("example", client => client.Host.Show(ExamplePage.MakeNode())),
        new("example-refused", client =>
        {
            client.Host.Show(ExamplePage.MakeNode());
            RedeemCode(client.Host, "KV2024");
        }),
        new("example-collected", client =>
        {
            client.Host.Show(ExamplePage.MakeNode());
            foreach (string code in (string[])["KV2024", "KV2026", "TETDOANVIEN", "<b>TRUNGTHU</b>"])
            {
                RedeemCode(client.Host, code);
            }

            // Waits 0.5 s instead of the 1.2 s after each earlier code, so the picture shows the
            // page sooner after this last click.
            RedeemCode(client.Host, "HAIAU", waitSeconds: 0.5);
        }),
    ];

    /// <summary>
    /// Time moves only through Advance, so the wait decides how far the page's response has run
    /// when the next code is entered or the picture is taken.
    /// </summary>
    private static void RedeemCode(TestHost host, string code, double waitSeconds = 1.2)
    {
        host.EnterText("code", code);
        host.Click("collect");
        host.Advance(waitSeconds);
    }
}
