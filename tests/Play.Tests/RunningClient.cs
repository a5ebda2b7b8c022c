using System.Globalization;
using System.Net.Sockets;

namespace Play.Tests;

/// <summary>Drives a real client in a process of its own, by pointer and keys, and reads what it shows.</summary>
/// <remarks>Uses the developers' console, which simulates input and runs Lua.</remarks>
internal sealed class RunningClient : IDisposable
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
        function player.find(path)
          local rect = part(path).Rect
          local middle = part(path):TransformPoint(Vector3(rect.X + rect.Width / 2, rect.Y + rect.Height / 2, 0))
          local point = KX.AppFacade.uiManager.uiCamera:WorldToScreenPoint(middle)
          return Vector2(point.X, point.Y)
        end
        function player.press(path) InputFeed.TouchDown(1, player.find(path)) end
        function player.stand(x, y, z)
          local scenes, hero = require('scene.scenes'), require('game.hero')
          local left = scenes.name
          local function stand()
            if scenes.name ~= left then return OnFrame:Remove(stand) end
            if hero.body then hero.body.entity.positionAgent.Position = Vector3(x, y, z) end
          end
          OnFrame:Add(stand)
        end
        """;

    /// <summary>The timeout for conditions in the game, long enough for a busy machine.</summary>
    internal static readonly TimeSpan Timeout = TimeSpan.FromMinutes(2);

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
        console = new TcpClient("127.0.0.1", int.Parse(game.WaitFor("Debug Socket connected!!!<<<< :"), CultureInfo.InvariantCulture));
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
        Ask($"KX.AppFacade.uiManager:ScreenShoot('{name}', '')");
        return Keep(name);
    }

    /// <summary>Opens the developers' stage, plays a skill there, saves eight of its frames in one image, and returns the path of the file.</summary>
    public string SaveSkillFrames(string skill)
    {
        Ask($"kx.stage.strip '{skill}'");
        return Keep(skill);
    }

    private string Keep(string name)
    {
        string taken = Path.Combine(folder, "Common", "ScreenShoot", $"{name}.png"), kept = Path.Combine(SampleGame.Pictures, $"{name}.png");
        for (var end = DateTime.UtcNow + Timeout; !File.Exists(taken) && DateTime.UtcNow < end;) WaitFrames(1);
        WaitFrames(1);
        File.Copy(taken, kept, overwrite: true);
        return kept;
    }

    // ---- Actions ---------------------------------------------------------------------------------------------

    public void Click(string part)
    {
        See(part);
        Simulate($"player.press('{part}')");
        Simulate("InputFeed.TouchUp(1)");
    }

    /// <summary>Drags one element of the interface onto another.</summary>
    public void Drag(string part, string onto)
    {
        See(part);
        Simulate($"player.press('{part}')");
        Simulate($"InputFeed.TouchMove(1, player.find('{onto}'))");
        Simulate("InputFeed.TouchUp(1)");
    }

    /// <summary>Clicks a point on the ground, to which the hero then moves.</summary>
    /// <param name="place">A Lua expression.</param>
    public void ClickGround(string place)
    {
        Simulate($"local point = KX.Manager.TopLogo.worldCamera:WorldToScreenPoint({place}) InputFeed.TouchDown(1, Vector2(point.X, point.Y))");
        Simulate("InputFeed.TouchUp(1)");
    }

    public void Write(string text) => Simulate($"InputFeed.Type('{text}')");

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
    public void WalkTo(string place)
    {
        Ask($"goal = {place}");
        WaitUntil("""
            (function()
              local body = require('game.hero').body
              if not body then return true end
              local way = body.entity:GetClientPos() - goal
              if way.X ^ 2 + way.Z ^ 2 < 1 or body.isDown then return true end
              if not body.entity:Moving() then
                body:checkMoveState()
                body.entity:NaviTo({ goal.X, goal.Y, goal.Z, 0 })
              end
              return false
            end)()
            """.ReplaceLineEndings(" "));
    }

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
            Tell("Window.Main:Restore()");
        }

        return Tell(script);
    }

    private string Tell(string script)
    {
        orders.WriteLine(script);
        string answer = answers.ReadLine()?.TrimStart('>') ?? throw new InvalidOperationException($"The game is gone:\n{game.Output}");
        return answer.StartsWith('!') ? throw new InvalidOperationException($"{script}: {answer}") : answer;
    }

    /// <summary>Blocks the main thread with an endless loop and ends the process by a signal.</summary>
    public void EndWhileHanging()
    {
        orders.WriteLine("while true do end");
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

    public void Dispose()
    {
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
            if (DateTime.UtcNow > end) throw new TimeoutException($"{condition} never came true:\n{game.Output}");
    }
}
