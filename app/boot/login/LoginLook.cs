using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.Boot.Login;

/// <summary>One frame with two pages: the login and the new account.</summary>
internal static class LoginLook
{
    private const int LongestName = 40;

    /// <param name="panel">What happens on it.</param>
    /// <param name="social">There is a social network to log in with.</param>
    public static Node Make(LoginPanel panel, bool social) => Ui.Dialog("login", Ui.Window("window", On(601, 402, 504, 482), "Đăng nhập", panel.Close,
        Ui.Group("log", All,
            Field("name", On(637, 460, 432, 58), "Tên tài khoản", "user", Inside).As(out panel.name),
            Field("password", On(637, 532, 432, 58), "Mật khẩu", "lock", Inside).As(out panel.password),
            Ui.Switch("remember", On(637, 608, 72, 38)).As(out panel.remember),
            Ui.TextButton("remember text", Left(721, 634), "Ghi nhớ", Texts.Body.Sized(20), panel.SwitchRemember).PastTab(),
            Ui.TextButton("forgotten", Right(1069, 634), "Quên mật khẩu?", new(20, Weight.Bold, Palette.Gold2), panel.RecoverPassword).As(out panel.forgotten),
            Ui.Button("enter", On(637, 666, 432, 62), "Đăng nhập", size: 27, clicked: panel.LogIn, shortcut: Key.Enter).As(out panel.enter),
            Ui.Button("play now", On(637, 750, social ? 208 : 432, 56), "Chơi ngay", ButtonColour.Blue, panel.PlayNow, size: 24).As(out panel.playNow),
            Ui.Button("social", On(861, 750, 208, 56), "Mạng xã hội", ButtonColour.Blue, panel.LogInSocially, size: 22).When(social).As(out panel.social),
            Question("Chưa có tài khoản?", "Đăng ký", panel.ShowRegistration)).As(out panel.log),
        Ui.Group("reg", All,
            Field("name", On(637, 460, 432, 58), "Tên tài khoản", "user", Below).As(out panel.newName),
            Field("password", On(637, 552, 432, 58), "Mật khẩu", "lock", Below).As(out panel.newPassword),
            Field("repeated", On(637, 644, 432, 58), "Nhập lại mật khẩu", "lock", Below).As(out panel.repeated),
            Ui.Button("enter", On(637, 740, 432, 62), "Đăng ký", size: 27, clicked: panel.Register, shortcut: Key.Enter).As(out panel.register),
            Question("Đã có tài khoản?", "Đăng nhập", panel.ShowLogin)).Hidden().As(out panel.reg)).TitleAs(out panel.title)).As(out panel.popup).With(panel);

    private static Node Inside => Ui.Text("error", Left(60, 36, 310).Inside, "", Texts.Error.Sized(20));
    private static Node Below => Ui.Text("error", Left(4, 80, 428).Inside, "", Texts.Error);

    private static Node Field(string name, Box box, string placeholder, string icon, Node error)
    {
        bool password = icon == "lock";
        Node field = Ui.Field(name, box, placeholder, icon, password ? TextFieldKind.Password : TextFieldKind.Text, password ? Credentials.LongestPassword : LongestName);
        return field.With(error.Hidden(), new FieldError(error));
    }

    private static Node Question(string question, string way, Action clicked) => Ui.Group("other way", On(637, 824, 432, 34),
        new Row { Gap = 8, Align = 0.5f },
        Ui.Text("question", Left(0, 0).Inside, question, Texts.Secondary),
        Ui.TextButton("go", Left(0, 0).Inside, way, Texts.Link, clicked));

    private static Node When(this Node node, bool shown)
    {
        node.Active = shown;
        return node;
    }
}
