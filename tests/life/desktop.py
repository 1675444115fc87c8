"""A virtual display with a window manager, and somebody who types at it. Nothing waits for seconds to pass:
every step waits for the window, or the stored row, that it should lead to."""

import contextlib
import os
import subprocess
import time

PATIENCE = 60  # seconds


def until(what, holds):
    """Waits until `holds` gives something, and returns that."""
    deadline = time.monotonic() + PATIENCE
    while not (result := holds()):
        if time.monotonic() > deadline:
            raise AssertionError(f"waited in vain for {what}")
        time.sleep(0.02)
    return result


class Desktop(contextlib.ExitStack):
    def __init__(self, scratch):
        super().__init__()
        self.running = None
        self.environment = {"PATH": os.environ["PATH"], "LANG": "C.UTF-8", "HOME": str(scratch),
                            "XDG_RUNTIME_DIR": str(scratch), "ASAN_OPTIONS": "detect_leaks=0"}
        self.server = self.start("Xvfb", "-displayfd", "1", "-noreset", "-nolisten", "tcp", "-screen", "0",
                                 "1366x768x24", stdout=subprocess.PIPE, stderr=subprocess.DEVNULL)
        self.environment["DISPLAY"] = ":" + self.server.stdout.readline().decode().strip()
        ready = scratch / "ready"
        self.manager = self.start("openbox", "--sm-disable", "--startup", f"touch '{ready}'",
                                  stdout=subprocess.DEVNULL, stderr=subprocess.DEVNULL)
        until("the window manager", ready.exists)

    def start(self, *command, **options):
        process = subprocess.Popen(command, env=self.environment, **options)
        self.callback(process.wait)
        self.callback(process.terminate)
        return process

    def run(self, *command):
        return subprocess.run(command, env=self.environment, capture_output=True, text=True).stdout.strip()

    def picture(self, file):
        self.run("import", "-window", "root", str(file))

    def type(self, keys):
        """Text, in which "\\n" is Enter and "{alt+c b}" stands for keys by their names."""
        if keys == "\n":
            time.sleep(0.6)  # it answers a box, which takes no Enter that may have been typed ahead of it
        for place, part in enumerate(keys.replace("}", "{").split("{")):
            for stroke in part.split() if place % 2 else part.splitlines(keepends=True):
                until("the program to wait for keys", self.is_idle)
                self.run("xdotool", "key" if place % 2 else "type", "--", stroke.replace("\n", "\r"))
                if stroke.startswith("alt+"):
                    time.sleep(0.15)  # a button acts once it has been seen to go down

    def is_idle(self):
        """Whether program, display and window manager all sleep until something happens. Until then a window may
        still be on its way; and while the program works, keys are meant to cancel that."""
        def state(process):
            with open(f"/proc/{process.pid}/status") as status:
                return [line.split()[1] for line in status if line.startswith(("State:", "voluntary_ctxt"))]

        def look():  # the display wakes by itself now and then
            return [state(self.running), state(self.manager), state(self.server)[:1]]

        assert self.running.poll() is None, "the program has ended"
        before = look()
        time.sleep(0.05)
        return all(found[0] == "S" for found in before) and look() == before

    def active(self):
        """The window that has the keyboard, and its title."""
        until("the program to wait for keys", self.is_idle)
        window = self.run("xdotool", "getwindowfocus")
        return window, self.run("xdotool", "getwindowname", window)

    def wait_for(self, title, other_than=None):
        def found():
            window, name = self.active()
            return window if window != other_than and name.startswith(title) else None
        return until(f'the window "{title}"', found)

    def go(self, keys, title):
        """Types keys that lead to another window."""
        before = self.active()[0]
        self.type(keys)
        self.wait_for(title, before)

    @contextlib.contextmanager
    def window(self, keys, title, leave="{Escape}"):
        """Opens a window; afterwards leaves it, and is back in the one that opened it."""
        opener = self.active()[0]
        self.go(keys, title)
        yield
        self.type(leave)
        until(f'the way back from "{title}"', lambda: self.active()[0] == opener)

    def box(self, keys, title="", answer="\n"):
        with self.window(keys, title, answer):
            pass

    def launch(self, path, folder, title):
        process = self.running = self.start(path, cwd=folder)
        self.callback(process.kill)  # asked to end, it might ask back
        self.wait_for(title)
        return process

    @contextlib.contextmanager
    def program(self, path, folder, title):
        """Runs a program, which must have ended by itself, and well, when the block ends."""
        process = self.launch(path, folder, title)
        yield
        until("the program's end", lambda: process.poll() is not None)
        assert process.returncode == 0
