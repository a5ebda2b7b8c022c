using System.Diagnostics;
using System.Globalization;
using System.Net.Sockets;
using System.Text.RegularExpressions;

namespace Play.Tests;

/// <summary>Drives a real client in a process of its own, by pointer and keys, and reads what it shows.</summary>
/// <remarks>Uses the developers' console, which simulates input and runs Lua.</remarks>
internal sealed partial class RunningClient : IDisposable
{
    private const string Skills = """
        local function part(path) return GameObject.Find("UICanvas").Transform:Find(path) end
        player = {}
        function player.sees(path) local found = part(path) return found ~= nil and found.GameObject.ActiveInHierarchy and found.WorldScale.X > 0 end
        function player.reads(path) return player.sees(path) and part(path):GetComponent(Label).Text or "" end
        function player.meets(name)
          local plates = KX.AppFacade.uiManager.ui3DRoot.Transform
          for i = 0, plates.ChildCount - 1 do
            local plate = plates:GetChild(i)
            if plate.GameObject.ActiveInHierarchy and plate:GetComponent(Label).Text == name then return true end
          end
          return false
        end
        function player.hears(words)
          local rows = part('World/chat_panel/Chat/Lines/View/Content')
          for i = 0, rows.ChildCount - 1 do
            local row = rows:GetChild(i)
            if row.GameObject.ActiveInHierarchy and row.LocalScale.X > 0 and row:GetComponent(Label).Text:find(words, 1, true) then return true end
          end
          return false
        end
        local news, line = {}, 'World/notice_panel/Notice/Text'
        OnFrame:Add(function() if GameObject.Find("UICanvas") and player.sees(line) then news[player.reads(line)] = true end end)
        function player.wasTold(words)
          for text in pairs(news) do if text:find(words, 1, true) then return true end end
          return false
        end
        function player.forgetNotifications() news = {} end
        function player.find(path)
          local rect = part(path).Rect
          local middle = part(path):TransformPoint(Vector3(rect.X + rect.Width / 2, rect.Y + rect.Height / 2, 0))
          local point = KX.AppFacade.uiManager.uiCamera:WorldToScreenPoint(middle)
          return Vector2(point.X, point.Y)
        end
        function player.press(path) InputFeed.TouchDown(1, player.find(path)) end
        local places = {}
        local function rests(what, place)
          local last = places[what]
          places[what] = place
          return last ~= nil and Vector3.Distance(last, place) < 0.01
        end
        function player.canPress(path)
          local found, hits = part(path), {}
          if not player.sees(path) or not rests(path, found.Position) then return false end
          local control = found:GetComponent(Selectable)
          EventSystem.Current:FindHits(player.find(path), hits)
          return (not control or control.Interactable) and #hits > 0 and (hits[1].Transform:IsChildOf(found) or found:IsChildOf(hits[1].Transform))
        end
        function player.isWriting()
          local chosen = EventSystem.Current.Selected
          local field = chosen and chosen:GetComponent(InputField)
          return field ~= nil and field.IsFocused
        end
        function player.isCameraStill()
          local camera = KX.Manager.TopLogo.worldCamera.Transform
          local isInPlace, isTurned = rests('camera', camera.Position), rests('view', camera.Forward)
          return isInPlace and isTurned
        end
        function player.stand(x, y, z)
          local scenes, hero = require('scene.scenes'), require('game.hero')
          local left = scenes.name
          local function stand()
            if scenes.name ~= left then return OnFrame:Remove(stand) end
            if hero.body then hero.body.entity.positionAgent.Position = Vector3(x, y, z) end
          end
          OnFrame:Add(stand)
        end
        function player.hasWalkedTo(goal)
          local body = require('game.hero').body
          if not body or body.isDown then return true end
          local way = body.entity:GetClientPos() - goal
          if way.X ^ 2 + way.Z ^ 2 < 1 then return true end
          if not body.entity:Moving() then
            body:checkMoveState()
            body.entity:NaviTo { goal.X, goal.Y, goal.Z, 0 }
          end
          return false
        end
        function player.describe()
          local scenes, body, shown = require('scene.scenes'), require('game.hero').body, {}
          for _, layer in ipairs(GameObject.Find('UICanvas') and { 'World', 'Common', 'Loading' } or {}) do
            local panels = part(layer)
            for i = 0, panels and panels.ChildCount - 1 or -1 do
              local panel = layer .. '/' .. panels:GetChild(i).Name
              if player.sees(panel) then table.insert(shown, panel) end
            end
          end
          local state = ('Scene %s%s with %s. %d x %d pixels, %.0f frames/s.'):format(
            scenes.name, scenes.isReady and '' or ' (loading)', table.concat(shown, ', '), Screen.Width, Screen.Height, 1 / Time.SmoothDeltaTime)
          if not body then return state .. ' No hero.' end
          local x, y, z, yaw = body.entity:GetCurrentPositionXYZ()
          local camera = body.entity:GetCameraRatationAngle()
          return state .. (' Hero %s at %.1f, %.1f, %.1f, heading %.0f, camera %.0f down and %.0f, health %s%s%s. Notification: %s. Offer: %s.'):format(
            body.id, x, y, z, yaw, camera.X, camera.Y, body.health, body.isDown and ', defeated' or '', body.entity:Moving() and ', moving' or '',
            require('ui.hud').notification, require('game.interactions').text)
        end
        """;

    /// <summary>The timeout for conditions in the game, long enough for a busy machine.</summary>
    internal static readonly TimeSpan Timeout = TimeSpan.FromMinutes(4);

    /// <summary>The client that was last used. The windows of the others are minimised, so that they don't render.</summary>
    private static RunningClient? active;

    private readonly string folder;
    private readonly RunningProgram game;
    private readonly TcpClient console;
    private readonly StreamReader answers;
    private readonly StreamWriter orders;

    /// <summary>Starts the game client, connects to its developers' console and waits until the scripts are loaded.</summary>
    /// <param name="microphone">A file that is recorded instead of a microphone: 16-bit samples at 44,100 Hz.</param>
    /// <param name="files">The folder with the game's files; null for the complete game.</param>
    /// <param name="card">A simulated name of the graphics card; null for the software renderer. The name selects the render path.</param>
    /// <param name="isNew">Whether the player has never played before, and so sees the tutorial and the character editor.</param>
    /// <param name="package">The folder of an unpacked installation package, which runs without an installed .NET; null for the build output.</param>
    public RunningClient(SampleGame sample, string name, string? microphone = null, string? files = null, string? card = null, bool isNew = false, string? package = null)
    {
        folder = sample.CreateFolder(name);
        game = new RunningProgram(
            package is null ? $"Launcher/release/{GameProgram.Name}.dll" : $"{package}/{GameProgram.Name}", ["--headless", "--size", "667x375"],
            ("VELMORA_DATA", folder), ("VELMORA_CACHE", folder), ("VELMORA_FILES", package is null ? files ?? sample.Files : ""),
            ("PATH", package is null ? Environment.GetEnvironmentVariable("PATH")! : ""), ("DOTNET_ROOT", ""),
            ("SDL_AUDIODRIVER", microphone is null ? "dummy" : "disk"), ("SDL_AUDIO_DISK_INPUT_FILE", microphone ?? ""),
            ("force_gl_renderer", card ?? ""));
        console = new TcpClient("127.0.0.1", int.Parse(game.WaitFor("Debug Socket connected!!!<<<< :"), CultureInfo.InvariantCulture)) { ReceiveTimeout = (int)Timeout.TotalMilliseconds };
        answers = new StreamReader(console.GetStream());
        orders = new StreamWriter(console.GetStream()) { AutoFlush = true, NewLine = "\n" };
        answers.ReadLine();
        // The console answers only after the scripts are loaded.
        game.WaitFor("lua脚本加载完毕");
        Ask(Skills.ReplaceLineEndings(" "));
        if (isNew) return;
        // Skips the tutorial and the character editor.
        Ask("require('core.settings').set('learned', 'bag bread book strike') require('game.wardrobe').keep(require('game.wardrobe').own())");
    }

    /// <summary>The output of the game's process.</summary>
    public string Log => game.Output;

    /// <summary>Whether the client renders while it is used. Without that, it has a higher frame rate on a busy machine.</summary>
    public bool IsRendered
    {
        get;
        set
        {
            field = value;
            Ask(value ? "Window.Main:Restore()" : "Window.Main:Minimise()");
        }
    } = true;

    // ---- Checks ----------------------------------------------------------------------------------------------

    /// <summary>Waits until an element of the interface is visible.</summary>
    /// <param name="part">The path of the element below the UI canvas.</param>
    public void See(string part) => WaitUntil($"player.sees('{part}')");

    public void Miss(string part) => WaitUntil($"not player.sees('{part}')");

    public void Read(string part, string text) => WaitUntil($"player.reads('{part}') == '{text}'");

    /// <summary>Waits until an interaction is offered. Unless the last input was by touch, its key precedes the text.</summary>
    public void ReadPrompt(string text) => WaitUntil(Offers(text));

    /// <summary>Returns a Lua condition: whether an interaction is offered.</summary>
    public static string Offers(string text) => $"player.reads('World/notice_panel/Offer/Text'):find('{text}', 1, true) ~= nil";

    /// <summary>Waits until a notification that contains a text has appeared. It may have disappeared since.</summary>
    public void WaitForNotification(string news) => WaitUntil($"player.wasTold('{news}')");

    /// <summary>Saves a screenshot of the next frame and returns its file.</summary>
    public string SaveScreenshot(string name)
    {
        bool wasRendered = IsRendered;
        if (!wasRendered)
        {
            IsRendered = true;
            WaitFrames(5);
        }

        Ask($"KX.AppFacade.uiManager:ScreenShoot('{name}', '')");
        string file = Keep(name);
        if (!wasRendered) IsRendered = false;
        return file;
    }

    /// <summary>Opens the developers' stage, plays a skill there, saves eight of its frames in one image, and returns the path of the file.</summary>
    public string SaveSkillFrames(string skill)
    {
        Ask($"kx.stage.strip '{skill}'");
        return Keep(skill);
    }

    private string ScreenshotFile(string name) => Path.Combine(folder, "Common", "ScreenShoot", $"{name}.png");

    private string Keep(string name)
    {
        string taken = ScreenshotFile(name), kept = Path.Combine(SampleGame.Pictures, $"{name}.png");
        for (var end = DateTime.UtcNow + Timeout; !File.Exists(taken) && DateTime.UtcNow < end;) WaitFrames(1);
        WaitFrames(1);
        File.Copy(taken, kept, overwrite: true);
        return kept;
    }

    // ---- Actions ---------------------------------------------------------------------------------------------

    /// <summary>Clicks an element of the interface as soon as it reacts to clicks: it rests in its place, enabled and not covered.</summary>
    public void Click(string part)
    {
        WaitUntil($"player.canPress('{part}')");
        Simulate($"player.press('{part}')");
        Simulate("InputFeed.TouchUp(1)");
    }

    /// <summary>Drags one element of the interface onto another.</summary>
    public void Drag(string part, string onto)
    {
        WaitUntil($"player.canPress('{part}')");
        Simulate($"player.press('{part}')");
        Simulate($"InputFeed.TouchMove(1, player.find('{onto}'))");
        Simulate("InputFeed.TouchUp(1)");
    }

    /// <summary>Clicks a point on the ground, to which the hero then moves, as soon as the camera rests.</summary>
    /// <param name="place">A Lua expression.</param>
    public void ClickGround(string place)
    {
        WaitUntil("player.isCameraStill()");
        Simulate($"local point = KX.Manager.TopLogo.worldCamera:WorldToScreenPoint({place}) InputFeed.TouchDown(1, Vector2(point.X, point.Y))");
        Simulate("InputFeed.TouchUp(1)");
    }

    /// <summary>Types text as soon as an input field has the focus.</summary>
    public void Write(string text)
    {
        WaitUntil("player.isWriting()");
        Simulate($"InputFeed.Type('{text}')");
    }

    public void Press(string key)
    {
        Simulate($"InputFeed.Press(Key.{key})");
        Simulate($"InputFeed.Release(Key.{key})");
    }

    /// <summary>Holds a key until a condition is true.</summary>
    public void HoldKeyUntil(string key, string condition)
    {
        Simulate($"InputFeed.Press(Key.{key})");
        WaitUntil(condition);
        Simulate($"InputFeed.Release(Key.{key})");
    }

    /// <summary>
    /// Leaves the scene by the exit at a position. Moves the hero there in each frame until the scene changes, since the server moves him back.
    /// </summary>
    public void LeaveSceneAt(float x, float y, float z)
    {
        string scene = Ask("require('scene.scenes').name");
        Ask(FormattableString.Invariant($"player.stand({x}, {y}, {z})"));
        WaitUntil($"require('scene.scenes').name ~= '{scene}'");
    }

    /// <summary>
    /// Walks to a position by path finding, and starts again when the hero stops early. Ends if the hero is defeated or leaves the scene.
    /// </summary>
    /// <param name="place">A Lua expression.</param>
    public void WalkTo(string place) => WaitUntil($"player.hasWalkedTo({place})");

    public void WaitFrames(int count)
    {
        Ask($"player.frame = Time.FrameCount + {count}");
        WaitUntil("Time.FrameCount >= player.frame");
    }

    public string Ask(string script)
    {
        if (active != this)
        {
            active?.Tell("Window.Main:Minimise()");
            active = this;
            if (IsRendered) Tell("Window.Main:Restore()");
        }

        return Tell(script);
    }

    /// <summary>Returns the value of a Lua expression that is a number.</summary>
    public double Measure(string expression) => double.Parse(Ask(expression), CultureInfo.InvariantCulture);

    private string Tell(string script)
    {
        orders.WriteLine(script);
        string answer = answers.ReadLine()?.TrimStart('>') ?? throw new InvalidOperationException($"The game is gone:\n{game.Output}");
        return answer.StartsWith('!') ? throw new InvalidOperationException($"{script}: {answer}") : answer;
    }

    /// <summary>Blocks the main thread and ends the process by a signal.</summary>
    public void EndWhileHanging()
    {
        // A pipe that nobody writes to. An endless script might be stopped by its watchdog before the process is killed.
        string pipe = Path.Combine(Directory.CreateDirectory(Path.Combine(folder, "Common")).FullName, "pipe");
        using (var maker = Process.Start("mkfifo", pipe)) maker.WaitForExit();
        orders.WriteLine($"KX.Utility.PUtil.LoadStringFromFile('{pipe}')");
        game.WaitFor("The main thread hangs");
        game.Terminate();
        game.WaitForEnd();
    }

    /// <summary>Quits the game like its menu does, and waits for the end of the process.</summary>
    public void Quit()
    {
        Ask("KX.Utility.PUtil.QuitGame()");
        active = null;
        game.WaitForEnd();
    }

    /// <summary>Ends the process as a crash does.</summary>
    public void Kill() => game.Kill();

    /// <summary>Ends the process. If the test has not ended the game, it has failed, and the state of the game is reported.</summary>
    public void Dispose()
    {
        if (!game.HasEnded) ReportFailure();
        if (active == this) active = null;
        console.Dispose();
        game.Dispose();
    }

    /// <summary>Runs Lua that simulates input, and waits two frames: one reads the input, and the next one shows its effect.</summary>
    private void Simulate(string script)
    {
        Ask(script);
        WaitFrames(2);
    }

    /// <summary>Waits until a condition is true; fails after <see cref="Timeout"/>.</summary>
    /// <param name="condition">A Lua expression.</param>
    /// <param name="attempt">An action that is repeated until the condition is true.</param>
    public void WaitUntil(string condition, Action? attempt = null)
    {
        for (var end = DateTime.UtcNow + Timeout; Ask(condition) != "true"; attempt?.Invoke())
            if (DateTime.UtcNow > end) throw new TimeoutException($"{condition} never came true.\n{Describe(condition)}\n{game.Output}");
    }

    /// <summary>Returns the values that a condition compares, and the state of the game.</summary>
    private string Describe(string condition)
    {
        var operands = Comparison().Split(condition).Where(operand => operand != condition && !Literal().IsMatch(operand));
        return string.Join('\n', [.. operands.Select(operand => $"{operand}: {TryAsk(operand)}"), TryAsk("player.describe()")]);
    }

    private string TryAsk(string script)
    {
        try
        {
            return Ask(script);
        }
        catch (Exception exception) when (exception is InvalidOperationException or IOException)
        {
            return "?";
        }
    }

    /// <summary>Writes the state of the game to the output of the test, and saves a screenshot.</summary>
    private void ReportFailure()
    {
        string name = $"failed {Path.GetFileName(folder)}";
        TestContext.Current.TestOutputHelper?.WriteLine($"{name}: {TryAsk("player.describe()")}");
        TryAsk("Window.Main:Restore()");
        TryAsk($"player.frame = Time.FrameCount KX.AppFacade.uiManager:ScreenShoot('{name}', '')");
        for (int i = 0; i < 1000 && TryAsk("Time.FrameCount > player.frame + 3") == "false"; i++) { }
        if (File.Exists(ScreenshotFile(name))) File.Copy(ScreenshotFile(name), Path.Combine(SampleGame.Pictures, $"{name}.png"), overwrite: true);
    }

    [GeneratedRegex(" (?:and|or|[<>]=?|[=~]=) |^not ")]
    private static partial Regex Comparison();

    [GeneratedRegex(@"^(?:'.*'|-?[\d.]*|nil|true|false)$")]
    private static partial Regex Literal();
}
