/*
 * Builds the node tree of the login dialog and connects it to a `LoginPanel`. While the tree is
 * built, `AssignTo` stores the controls in the panel's fields, and the panel's methods and
 * callbacks become the click handlers. The panel must therefore not be opened before `MakeNode`
 * has returned. Both pages are created at once in the same window, with registration hidden;
 * afterwards the panel switches between them and changes the title.
 */
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Boot.Login;

/// <summary>Builds the login window with its two pages: login and registration.</summary>
internal static class LoginLook
{
    /// <summary>
    /// Applies to the name fields of both pages; the lower limit for registration is checked in
    /// `LoginPanel`.
    /// </summary>
    private const int MaxNameLength = 40;

    /// <param name="panel">The component that handles the clicks. Its fields are set to the new text fields and buttons.</param>
    /// <param name="hasSocialLogin">Whether the player can log in with a social network.</param>
    public static Node MakeNode(LoginPanel panel, bool hasSocialLogin)
    {
        // The play button spans the full 432 unless there is a social button. Then each is 208
        // wide with a gap of 16, and the second ends at 861 + 208 = 1069, the right edge of the
        // fields above. The social button is created even when hidden, because `ShowPendingLogin`
        // sets properties on it regardless.
        Node window = Ui.Window("window", OnCanvas(601, 402, 504, 482), "Đăng nhập", panel.Close,
            Ui.Group("log", FillParent,
                MakeField("name", OnCanvas(637, 460, 432, 58), "Tên tài khoản", "user", ErrorLabelInsideField).AssignTo(out panel.name),
                MakeField("password", OnCanvas(637, 532, 432, 58), "Mật khẩu", "lock", ErrorLabelInsideField).AssignTo(out panel.password),
                Ui.Switch("remember", OnCanvas(637, 608, 72, 38)).AssignTo(out panel.rememberPasswordSwitch),
                Ui.TextButton("remember text", Left(721, 634), "Ghi nhớ", TextStyles.Body.WithSize(20), panel.ToggleRememberPassword)
                    .WithoutTabStop(),
                Ui.TextButton("forgotten", Right(1069, 634), "Quên mật khẩu?", new(20, FontWeight.Bold, Palette.Gold2), panel.RecoverPassword)
                    .AssignTo(out panel.forgotPasswordButton),
                Ui.Button("enter", OnCanvas(637, 666, 432, 62), "Đăng nhập", fontSize: 27, clicked: panel.LogIn, shortcut: Key.Enter)
                    .AssignTo(out panel.loginButton),
                Ui.Button("play now", OnCanvas(637, 750, hasSocialLogin ? 208 : 432, 56), "Chơi ngay", ButtonColour.Blue,
                    panel.GuestLoginRequested, fontSize: 24).AssignTo(out panel.playNowButton),
                Ui.Button("social", OnCanvas(861, 750, 208, 56), "Mạng xã hội", ButtonColour.Blue, panel.SocialLoginRequested, fontSize: 22)
                    .WithVisibility(hasSocialLogin).AssignTo(out panel.socialLoginButton),
                MakeLinkToOtherPage("Chưa có tài khoản?", "Đăng ký", panel.ShowRegistration)).AssignTo(out panel.loginPage),
            Ui.Group("reg", FillParent,
                MakeField("name", OnCanvas(637, 460, 432, 58), "Tên tài khoản", "user", ErrorLabelBelowField)
                    .AssignTo(out panel.registrationName),
                MakeField("password", OnCanvas(637, 552, 432, 58), "Mật khẩu", "lock", ErrorLabelBelowField)
                    .AssignTo(out panel.registrationPassword),
                MakeField("repeated", OnCanvas(637, 644, 432, 58), "Nhập lại mật khẩu", "lock", ErrorLabelBelowField)
                    .AssignTo(out panel.repeatedPassword),
                Ui.Button("enter", OnCanvas(637, 740, 432, 62), "Đăng ký", fontSize: 27, clicked: panel.Register, shortcut: Key.Enter)
                    .AssignTo(out panel.registerButton),
                MakeLinkToOtherPage("Đã có tài khoản?", "Đăng nhập", panel.ShowLogin)).Hidden().AssignTo(out panel.registrationPage));
        // Attaching the panel to the dialog makes the dialog its `Node`, which `PlayerLogin`
        // watches to learn that the window has gone before it loads the lobby.
        return Ui.Dialog("login", window.AssignTitleTo(out panel.title)).AssignTo(out panel.popup).With(panel);
    }

    /// <summary>
    /// Fits inside because `LogIn` reports errors only for empty fields, so no typed text is in the
    /// way. Each access creates a new node, giving every field its own label.
    /// </summary>
    private static Node ErrorLabelInsideField => Ui.Text("error", Left(60, 36, 310).InParent, "", TextStyles.Error.WithSize(20));
    /// <summary>
    /// Registration also rejects filled fields, such as a name of three letters, so the message
    /// must not cover the text. It sits at 80, below the field's height of 58, which is why these
    /// fields are 92 apart instead of 72.
    /// </summary>
    private static Node ErrorLabelBelowField => Ui.Text("error", Left(4, 80, 428).InParent, "", TextStyles.Error);

    private static Node MakeField(string name, Box box, string placeholder, string icon, Node error)
    {
        // The icon decides the kind of field: giving a password field another icon would also turn
        // it into a plain text field with the length limit of names.
        bool isPassword = icon == "lock";
        TextFieldKind kind = isPassword ? TextFieldKind.Password : TextFieldKind.Text;
        Node field = Ui.Field(name, box, placeholder, icon, kind, isPassword ? Credentials.MaxPasswordLength : MaxNameLength);
        // The same label is both the field's child and the node that `FieldErrorMessage` shows and
        // fades. That component must be on the field itself, where `LoginPanel.ShowError` looks
        // for it.
        return field.With(error.Hidden(), new FieldErrorMessage(error));
    }

    /// <summary>
    /// Both texts are placed at 0, 0 because the `StackLayout` arranges them, centred and 8 apart,
    /// whatever their length.
    /// </summary>
    private static Node MakeLinkToOtherPage(string question, string linkText, Action clicked) => Ui.Group(
        "other way", OnCanvas(637, 824, 432, 34),
        new StackLayout { Gap = 8, Align = 0.5f },
        Ui.Text("question", Left(0, 0).InParent, question, TextStyles.Secondary),
        Ui.TextButton("go", Left(0, 0).InParent, linkText, TextStyles.Link, clicked));

    /// <summary>
    /// Returns the node so that the call fits into the chain before `AssignTo`.
    /// </summary>
    private static Node WithVisibility(this Node node, bool isVisible)
    {
        node.Active = isVisible;
        return node;
    }
}
