using Korval.Engine;
using Korval.Engine.Sheet;
using Korval.Kit;

namespace Korval.Screens;

/// <summary>Every screen in its important states. A new screen adds its entries here.</summary>
internal static class Gallery
{
    public sealed record Entry(string Name, Action<TestHost> Arrange);

    public static readonly Entry[] All =
    [
        new("sheet", host =>
        {
            host.Show(ComponentSheet.Make());
            host.Type("login/name", "maytrang");
            host.Find("login/password").Get<TextField>().Text = "matkhau1";
            host.Advance(0.5);
        }),
        .. States.Entries,
        new("example", host => host.Show(ExamplePage.Make())),
        new("example-refused", host =>
        {
            host.Show(ExamplePage.Make());
            host.Type("code", "KV2024");
            host.Click("collect");
            host.Advance(1);
        }),
        new("example-collected", host =>
        {
            host.Show(ExamplePage.Make());
            foreach (string code in (string[])["KV2024", "KV2026", "TETDOANVIEN", "<b>TRUNGTHU</b>"])
            {
                host.Type("code", code);
                host.Click("collect");
                host.Advance(1.2);
            }

            host.Type("code", "HAIAU");
            host.Click("collect");
            host.Advance(0.3);
        }),
    ];
}
