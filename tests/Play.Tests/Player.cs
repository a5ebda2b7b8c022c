using System.Globalization;
using System.Net.Sockets;

namespace Play.Tests;

/// <summary>Somebody who plays the real game, in a process of its own: by pointer and keys, and by what can be seen.</summary>
/// <remarks>The developer's console is their hand and eye. It moves the same input that the window would.</remarks>
internal sealed class Player : IDisposable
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

    /// <summary>A busy machine takes its time.</summary>
    internal static readonly TimeSpan Patience = TimeSpan.FromMinutes(2);

    /// <summary>Whoever was asked last. The others have minimised their windows: nothing is drawn for them.</summary>
    private static Player? watching;

    private readonly string folder;
    private readonly RunningProgram game;
    private readonly TcpClient console;
    private readonly StreamReader answers;
    private readonly StreamWriter orders;

    /// <param name="microphone">A file that is recorded in place of what one says: 16 bits for each of 44,100 samples a second.</param>
    /// <param name="files">The package, if it is not the whole game.</param>
    /// <param name="card">The name of a graphics card, for the way that the game takes with one. The processor still draws.</param>
    /// <param name="isNew">Whether he has never played before.</param>
    /// <param name="package">The folder that he has unpacked, in place of what was built here. Then he has no .NET.</param>
    public Player(SampleGame sample, string name, string? microphone = null, string? files = null, string? card = null, bool isNew = false, string? package = null)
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
        // Before that, nobody would answer.
        game.WaitFor("lua脚本加载完毕");
        Ask(Skills.ReplaceLineEndings(" "));
        if (isNew) return;
        // He knows the first steps, and has chosen his looks.
        Ask("require('core.settings').set('learned', 'bag bread book strike') require('game.wardrobe').keep(require('game.wardrobe').own())");
    }

    /// <summary>All that the game has written into its log.</summary>
    public string Log => game.Said;

    // ---- What is seen ----------------------------------------------------------------------------------------

    /// <summary>Waits until a part of the interface is shown.</summary>
    public void See(string part) => WaitUntil($"player.sees('{part}')");

    public void Miss(string part) => WaitUntil($"not player.sees('{part}')");

    public void Read(string part, string text) => WaitUntil($"player.reads('{part}') == '{text}'");

    /// <summary>Waits for news, which may be gone again before a slow machine looks.</summary>
    public void Hear(string news) => WaitUntil($"player.wasTold('{news}')");

    /// <summary>Keeps a picture of the next frame, and gives its file.</summary>
    public string Picture(string name)
    {
        Ask($"KX.AppFacade.uiManager:ScreenShoot('{name}', '')");
        return Keep(name);
    }

    /// <summary>Keeps eight moments of a skill in one picture, and gives its file.</summary>
    public string Strip(string skill)
    {
        Ask($"kx.stage.strip '{skill}'");
        return Keep(skill);
    }

    private string Keep(string name)
    {
        string taken = Path.Combine(folder, "Common", "ScreenShoot", $"{name}.png"), kept = Path.Combine(SampleGame.Pictures, $"{name}.png");
        for (var end = DateTime.UtcNow + Patience; !File.Exists(taken) && DateTime.UtcNow < end;) WaitFrames(1);
        WaitFrames(1);
        File.Copy(taken, kept, overwrite: true);
        return kept;
    }

    // ---- What is done ----------------------------------------------------------------------------------------

    public void Click(string part)
    {
        See(part);
        Do($"player.press('{part}')");
        Do("InputFeed.TouchUp(1)");
    }

    /// <summary>Pulls one part onto another.</summary>
    public void Drag(string part, string onto)
    {
        See(part);
        Do($"player.press('{part}')");
        Do($"InputFeed.TouchMove(1, player.find('{onto}'))");
        Do("InputFeed.TouchUp(1)");
    }

    public void Write(string text) => Do($"InputFeed.Type('{text}')");

    public void Press(string key)
    {
        Do($"InputFeed.Press(Key.{key})");
        Do($"InputFeed.Release(Key.{key})");
    }

    /// <summary>Holds a key until something comes true.</summary>
    public void Walk(string key, string condition)
    {
        Do($"InputFeed.Press(Key.{key})");
        WaitUntil(condition);
        Do($"InputFeed.Release(Key.{key})");
    }

    /// <summary>Takes a short cut to a place where a way leads out of the scene. The server would send one back from there.</summary>
    public void Leave(float x, float y, float z)
    {
        string scene = Ask("require('scene.scenes').name");
        Ask(FormattableString.Invariant($"player.stand({x}, {y}, {z})"));
        WaitUntil($"require('scene.scenes').name ~= '{scene}'");
    }

    /// <summary>Finds the way to a place, unless the hero falls or leaves the scene on it, and sets out anew when something has come between.</summary>
    public void Go(string place)
    {
        Ask($"goal = {place}");
        WaitUntil("""
            (function()
              local body = require('game.hero').body
              if not body then return true end
              local way = body.entity:GetClientPos() - goal
              if way.X ^ 2 + way.Z ^ 2 < 1 or body.isDown then return true end
              if not body.entity:Moving() then body.entity:NaviTo({ goal.X, goal.Y, goal.Z, 0 }) end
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
        if (watching != this)
        {
            watching?.Tell("Window.Main:Minimise()");
            watching = this;
            Tell("Window.Main:Restore()");
        }

        return Tell(script);
    }

    private string Tell(string script)
    {
        orders.WriteLine(script);
        string answer = answers.ReadLine()?.TrimStart('>') ?? throw new InvalidOperationException($"The game is gone:\n{game.Said}");
        return answer.StartsWith('!') ? throw new InvalidOperationException($"{script}: {answer}") : answer;
    }

    /// <summary>Has the system end a game whose scripts never come back.</summary>
    public void EndWhileHanging()
    {
        orders.WriteLine("while true do end");
        game.WaitFor("The main thread stands still");
        game.Terminate();
        game.WaitForEnd();
    }

    /// <summary>Quits the game as the button does.</summary>
    public void Quit()
    {
        Ask("KX.Utility.PUtil.QuitGame()");
        watching = null;
        game.WaitForEnd();
    }

    public void Dispose()
    {
        if (watching == this) watching = null;
        console.Dispose();
        game.Dispose();
    }

    /// <summary>Input counts from the next frame on, and what comes of it shows after that.</summary>
    private void Do(string script)
    {
        Ask(script);
        WaitFrames(2);
    }

    /// <param name="condition">What he waits for.</param>
    /// <param name="attempt">What is done for that, over and over.</param>
    public void WaitUntil(string condition, Action? attempt = null)
    {
        for (var end = DateTime.UtcNow + Patience; Ask(condition) != "true"; attempt?.Invoke())
            if (DateTime.UtcNow > end) throw new TimeoutException($"{condition} never came true:\n{game.Said}");
    }
}
