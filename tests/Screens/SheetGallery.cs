/*
 * Shows two pages for the gallery: a sheet of components and an example page with a code field and
 * a button to collect. The actions type and click as a user would, and the time they let pass
 * decides which state is seen.
 */
using Korval.Engine;
using Korval.Engine.Sheet;

namespace Korval.Screens;

internal static class SheetGallery
{
    public static readonly Entry[] Entries =
    [
        new("sheet", client =>
        {
            client.Host.Show(ComponentSheet.Make());
            client.Host.Type("login/name", "maytrang");
            client.Host.Find("login/password").Get<TextField>().Text = "matkhau1";
            client.Host.Advance(0.5);
        }),
        new("example", client => client.Host.Show(ExamplePage.Make())),
        new("example-refused", client =>
        {
            client.Host.Show(ExamplePage.Make());
            client.Host.Type("code", "KV2024");
            client.Host.Click("collect");
            client.Host.Advance(1);
        }),
        new("example-collected", client =>
        {
            client.Host.Show(ExamplePage.Make());
            foreach (string code in (string[])["KV2024", "KV2026", "TETDOANVIEN", "<b>TRUNGTHU</b>"])
            {
                client.Host.Type("code", code);
                client.Host.Click("collect");
                client.Host.Advance(1.2);
            }

            // This last code gets 0.3 second, where each earlier one got 1.2, so the picture shows
            // the reaction to it while it is still fresh.
            client.Host.Type("code", "HAIAU");
            client.Host.Click("collect");
            client.Host.Advance(0.3);
        }),
    ];
}
