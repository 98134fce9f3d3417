// The browser's side of the game's host: requests, sockets, storage, typing, and the page's own object.
// C++ polls once a frame, so nothing here ever calls into the program. Texts cross as UTF-8 that the caller frees.
// The packaged linker copies these objects by itself: they hold functions and plain values only. It also takes
// "const {a} = b" for useless and leaves it out, unless b is more than a name.
mergeInto(LibraryManager.library, {
  $browser: {
    requests: {},
    sockets: {},
    next: 1,
    pageEvents: [],
    clipboard: '',
    resolve: function(path) {  // "BrackenfoldBoot.stage" → [owner, value]; never evaluates text
      let owner = window, value = window;
      for (const name of path.split('.')) {
        if (value === undefined || value === null) return [null, undefined];
        owner = value;
        value = value[name];
      }
      return [owner, value];
    },
    json: function(value) {
      const text = JSON.stringify(value);
      return stringToNewUTF8(text === undefined ? 'null' : text);
    },
  },
  $browser__deps: ['$stringToNewUTF8'],

  browser_request__deps: ['$browser'],
  browser_request: function(method, url, headers, body, bodySize, seconds, follow, largest) {
    const id = browser.next++;
    const abort = new AbortController();
    const entry = {done: null, body: null, abort};
    browser.requests[id] = entry;
    const timer = setTimeout(() => { entry.late = true; abort.abort(); }, seconds * 1000);
    const verb = UTF8ToString(method), lines = JSON.parse(UTF8ToString(headers));
    const options = {
      method: verb, headers: lines, credentials: 'same-origin',
      // Kept and asked about each time; kept for good; not kept.
      cache: {'max-age=0': 'no-cache', 'max-stale': 'force-cache'}[lines['Cache-Control']] || 'no-store',
      redirect: follow ? 'follow' : 'manual', signal: abort.signal,
    };
    if (verb !== 'GET' && verb !== 'HEAD') options.body = HEAPU8.slice(body, body + bodySize);
    (async () => {
      try {
        const reply = await fetch(UTF8ToString(url), options);
        if (reply.type === 'opaqueredirect') return {outcome: 'redirected'};
        const parts = [];
        let size = 0;
        const reader = reply.body && reply.body.getReader();
        for (let part; reader && !(part = await reader.read()).done;) {
          size += part.value.length;
          if (size > largest) {
            abort.abort();
            return {outcome: 'too_large'};
          }
          parts.push(part.value);
        }
        entry.body = new Uint8Array(size);
        let at = 0;
        for (const part of parts) {
          entry.body.set(part, at);
          at += part.length;
        }
        return {outcome: 'answered', status: reply.status, headers: [...reply.headers].map(([k, v]) => k + ': ' + v)};
      } catch (error) {
        return {outcome: entry.late ? 'timed_out' : 'unreachable', problem: String(error.message || error)};
      }
    })().then((result) => {
      clearTimeout(timer);
      entry.done = result;
    });
    return id;
  },
  browser_request_done__deps: ['$browser'],
  browser_request_done: function(id) {  // null while it runs
    const entry = browser.requests[id];
    return entry.done ? browser.json(entry.done) : 0;
  },
  browser_request_body__deps: ['$browser'],
  browser_request_body: function(id, target) {  // its size; copies when there is a target
    const body = browser.requests[id].body;
    if (target && body) HEAPU8.set(body, target);
    return body ? body.length : 0;
  },
  browser_request_end__deps: ['$browser'],
  browser_request_end: function(id) {
    const entry = browser.requests[id];
    if (entry && !entry.done) entry.abort.abort();
    delete browser.requests[id];
  },

  browser_socket__deps: ['$browser'],
  browser_socket: function(url, protocols) {
    const id = browser.next++;
    const entry = {socket: null, queue: [], code: 1006, closed: false};
    browser.sockets[id] = entry;
    try {
      const address = new URL(UTF8ToString(url));
      // A page that came from this very machine may have come plainly: so do its sockets.
      if (address.host === location.host) address.protocol = location.protocol === 'http:' ? 'ws:' : 'wss:';
      const socket = entry.socket = new WebSocket(address, JSON.parse(UTF8ToString(protocols)));
      socket.binaryType = 'arraybuffer';
      socket.onmessage = ({data}) => {
        const text = typeof data === 'string';
        entry.queue.push({text, bytes: text ? new TextEncoder().encode(data) : new Uint8Array(data)});
      };
      socket.onclose = ({code}) => { entry.code = code; entry.closed = true; };
      // Browsers keep a page that was left, with its sockets, in case somebody comes back.
      entry.leave = () => socket.close();
      window.addEventListener('pagehide', entry.leave);
    } catch (error) {
      entry.closed = true;
    }
    return id;
  },
  browser_socket_state__deps: ['$browser'],
  browser_socket_state: function(id) {
    const {socket, closed} = browser.sockets[id];
    return closed || !socket ? 3 : socket.readyState;
  },
  browser_socket_queued__deps: ['$browser'],
  browser_socket_queued: function(id) { return browser.sockets[id].queue.length; },
  browser_socket_next__deps: ['$browser'],
  browser_socket_next: function(id) { return browser.sockets[id].queue[0].bytes.length; },
  browser_socket_take__deps: ['$browser'],
  browser_socket_take: function(id, target) {
    const {text, bytes} = browser.sockets[id].queue.shift();
    HEAPU8.set(bytes, target);
    return text;
  },
  browser_socket_send__deps: ['$browser'],
  browser_socket_send: function(id, data, size, text) {
    const {socket} = browser.sockets[id];
    const bytes = HEAPU8.slice(data, data + size);
    socket.send(text ? new TextDecoder().decode(bytes) : bytes);
  },
  browser_socket_unsent__deps: ['$browser'],
  browser_socket_unsent: function(id) {
    const {socket} = browser.sockets[id];
    return socket ? socket.bufferedAmount : 0;
  },
  browser_socket_close__deps: ['$browser'],
  browser_socket_close: function(id, code, reason) {
    const {socket, closed} = browser.sockets[id];
    if (socket && !closed) socket.close(code, UTF8ToString(reason));
  },
  browser_socket_about__deps: ['$browser'],
  browser_socket_about: function(id) {
    const {socket, code} = browser.sockets[id];
    return browser.json({code, protocol: socket ? socket.protocol : ''});
  },
  browser_socket_end__deps: ['$browser'],
  browser_socket_end: function(id) {
    const {socket, closed, leave} = browser.sockets[id];
    if (socket) socket.onmessage = socket.onclose = null;
    if (socket && !closed) socket.close();
    window.removeEventListener('pagehide', leave);
    delete browser.sockets[id];
  },

  browser_has__deps: ['$browser'],
  browser_has: function(path) {
    const [, value] = browser.resolve(UTF8ToString(path));
    return value !== undefined && value !== null;
  },
  browser_call__deps: ['$browser'],
  browser_call: function(path, args) {
    const [owner, value] = browser.resolve(UTF8ToString(path));
    return browser.json(typeof value === 'function' ? value.apply(owner, JSON.parse(UTF8ToString(args))) : null);
  },
  browser_get__deps: ['$browser'],
  browser_get: function(path) {
    const [, value] = browser.resolve(UTF8ToString(path));
    return browser.json(value === undefined ? null : value);
  },
  browser_set__deps: ['$browser'],
  browser_set: function(path, value) {
    const names = UTF8ToString(path).split('.');
    const last = names.pop();
    const [, owner] = names.length ? browser.resolve(names.join('.')) : [null, window];
    if (owner) owner[last] = JSON.parse(UTF8ToString(value));
  },
  browser_listen__deps: ['$browser'],
  browser_listen: function(event) {
    const name = UTF8ToString(event);
    window.addEventListener(name, () => browser.pageEvents.push(name));
  },
  browser_heard__deps: ['$browser'],
  browser_heard: function() { return browser.pageEvents.length ? stringToNewUTF8(browser.pageEvents.shift()) : 0; },

  // Typing goes through a real, invisible field over the drawn one, so that on-screen keyboards and input methods work.
  // It holds the same text: they look at it, and change what they like. Browsers disagree on which events tell of that
  // and when, so C++ asks what stands there now.
  $typing: {fields: {}, field: null, composed: '', known: {}},
  $typingField: function(kind) {
    const field = document.createElement(kind === 'lines' ? 'textarea' : 'input');
    if (kind === 'password') field.type = kind;
    else if (kind !== 'lines') field.inputMode = kind;
    field.autocapitalize = field.autocomplete = 'off';
    field.setAttribute('aria-hidden', 'true');
    field.style.cssText = 'position:fixed;opacity:0;border:0;padding:0;z-index:-1;font-size:16px;pointer-events:none;resize:none';
    field.addEventListener('compositionupdate', ({data}) => { typing.composed = data; });
    field.addEventListener('compositionend', () => { typing.composed = ''; });
    return document.body.appendChild(field);
  },
  $typingField__deps: ['$typing'],
  browser_type__deps: ['$typing', '$typingField'],
  browser_type: function(kind, x, y, width, height, opens) {
    const name = UTF8ToString(kind), scale = window.devicePixelRatio || 1;
    const field = typing.fields[name] = typing.fields[name] || typingField(name);
    // Phones push the page up until they see the field: there it lies above, and the game sees to the drawn one.
    if (matchMedia('(pointer: coarse)').matches) y = 0;
    Object.assign(field.style, {left: x / scale + 'px', top: y / scale + 'px', width: width / scale + 'px', height: height / scale + 'px'});
    typing.field = field;
    if (opens) field.focus({preventScroll: true});
  },
  browser_write__deps: ['$typing'],
  browser_write: function(text, caret, anchor) {  // both in bytes
    const field = typing.field, value = UTF8ToString(text);
    const from = UTF8ToString(text, caret).length, to = UTF8ToString(text, anchor).length;
    if (field.value !== value) field.value = value;
    field.setSelectionRange(Math.min(from, to), Math.max(from, to), from < to ? 'backward' : 'forward');
    typing.composed = '';
    typing.known = {value: field.value, from: field.selectionStart, to: field.selectionEnd, composed: ''};
  },
  browser_written__deps: ['$browser', '$typing'],
  browser_written: function() {
    const field = typing.field, known = typing.known, composed = typing.composed;
    if (!field) return 0;
    const value = field.value, from = field.selectionStart, to = field.selectionEnd;
    if (value === known.value && from === known.from && to === known.to && composed === known.composed) return 0;
    typing.known = {value, from, to, composed};
    const bytes = (end) => lengthBytesUTF8(value.slice(0, end)), backward = field.selectionDirection === 'backward';
    let start = to - composed.length;  // mostly it ends at the caret
    if (!composed || value.slice(start, to) !== composed) start = composed ? value.lastIndexOf(composed, to) : -1;
    // Some programs paste or type half a character: others take that for no text at all.
    const text = new TextDecoder('utf-8', {ignoreBOM: true}).decode(new TextEncoder().encode(value));
    return browser.json({
      text, caret: bytes(backward ? from : to), anchor: bytes(backward ? to : from),
      composed: start < 0 ? [0, 0] : [bytes(start), bytes(start + composed.length)],
    });
  },
  browser_typing__deps: ['$typing'],
  browser_typing: function() { return typing.field && document.activeElement === typing.field ? 1 : 0; },
  browser_end_typing__deps: ['$typing'],
  browser_end_typing: function() {
    const field = typing.field;
    typing.field = null;
    if (!field) return;
    field.blur();
    field.value = '';  // maybe a password
  },

  // Styles and media take a while: they are asked where the sizes have changed, and once a second, as some follow late.
  $browserView: {sizes: [], askedAt: 0},
  browser_screen__deps: ['$browser', '$browserView'],
  browser_screen: function() {  // 0: the same as before
    const view = window.visualViewport;
    const keyboard = view ? Math.max(0, window.innerHeight - view.height - view.offsetTop) : 0;
    const sizes = [window.innerWidth, window.innerHeight, window.devicePixelRatio, keyboard], now = performance.now();
    if (now - browserView.askedAt < 1000 && sizes.every((size, i) => size === browserView.sizes[i])) return 0;
    Object.assign(browserView, {sizes, askedAt: now});
    const style = getComputedStyle(document.documentElement);
    const inset = (side) => parseFloat(style.getPropertyValue('--safe-' + side)) || 0;
    return browser.json({
      width: window.innerWidth, height: window.innerHeight, scale: window.devicePixelRatio || 1,
      touch: matchMedia('(hover: none) and (pointer: coarse)').matches,
      insets: [inset('left'), inset('top'), inset('right'), inset('bottom')], keyboard,
    });
  },

  // What is printed on the player's keys, by their places. Some browsers know. In others each key that is pressed tells
  // its own, which is kept for the next time.
  $browserKeys: {printed: null, isNew: false},
  browser_keys__deps: ['$browser', '$browserKeys'],
  browser_keys: function() {  // 0: the same as before
    const keys = browserKeys, knows = navigator.keyboard && navigator.keyboard.getLayoutMap;
    const take = (printed) => {
      if (JSON.stringify(printed) === JSON.stringify(keys.printed)) return;
      keys.printed = printed;
      keys.isNew = true;
    };
    const ask = () => navigator.keyboard.getLayoutMap().then((all) => take(Object.fromEntries([...all].sort())), () => {});
    if (!keys.printed) {
      keys.printed = {};
      try { if (!knows) take(JSON.parse(localStorage.getItem('keyboard')) || {}); } catch (error) {}
      if (knows) {
        ask();
        window.addEventListener('focus', ask);
      }
      window.addEventListener('keydown', (event) => {
        const code = event.code, letter = event.key, held = event.ctrlKey || event.altKey || event.metaKey || event.shiftKey;
        if (held || event.getModifierState('CapsLock') || !/^Key.$/.test(code) || letter.length !== 1) return;
        if (letter === (keys.printed[code] || code[3].toLowerCase())) return;
        if (knows) return ask();
        take(Object.assign({}, keys.printed, {[code]: letter}));
        try { localStorage.setItem('keyboard', JSON.stringify(keys.printed)); } catch (error) {}
      }, true);
    }
    if (!keys.isNew) return 0;
    keys.isNew = false;
    const language = Object.values(keys.printed).includes('ı') ? 'tr' : 'en';  // where i has a capital of its own
    return browser.json(Object.entries(keys.printed).map(([code, letter]) => [code, String(letter).toLocaleUpperCase(language)]));
  },
  browser_set_clipboard__deps: ['$browser'],
  browser_set_clipboard: function(text) {
    browser.clipboard = UTF8ToString(text);
    if (navigator.clipboard) navigator.clipboard.writeText(browser.clipboard).catch(() => {});
  },
  browser_clipboard__deps: ['$browser'],
  browser_clipboard: function() { return stringToNewUTF8(browser.clipboard); },
  browser_open__deps: ['$browser'],
  browser_open: function(url) {
    const opened = window.open(UTF8ToString(url), '_blank');
    if (opened) opened.opener = null;  // it learns nothing of the game
    return opened ? 1 : 0;
  },

  browser_package__deps: ['$browser'],
  browser_package: function(target) {  // what the page fetched: its size; copies when there is a target, and forgets it
    const bytes = Module.gamePackage;
    if (!bytes) return 0;
    if (target) {
      HEAPU8.set(bytes, target);
      Module.gamePackage = null;
    }
    return bytes.length;
  },

  browser_store__deps: ['$browser'],
  browser_store: function(name, value) {  // false when the browser has no room or forbids it
    try {
      localStorage.setItem(UTF8ToString(name), UTF8ToString(value));
      return true;
    } catch (error) {
      return false;
    }
  },
  browser_stored__deps: ['$browser'],
  browser_stored: function(name) {
    let value = null;
    try { value = localStorage.getItem(UTF8ToString(name)); } catch (error) {}
    return value === null ? 0 : stringToNewUTF8(value);
  },
  browser_forget__deps: ['$browser'],
  browser_forget: function(name) {
    try { localStorage.removeItem(UTF8ToString(name)); } catch (error) {}
  },
  browser_stored_names__deps: ['$browser'],
  browser_stored_names: function() {
    try { return browser.json(Object.keys(localStorage)); } catch (error) { return browser.json([]); }
  },

  // The mixer is a program of its own on the page's sound thread (web/mixer.cpp, run by web/sound.js). It is told
  // everything by messages, which wait until it is there, and tells every few milliseconds how far it is.
  $browserSound: {context: null, port: null, waiting: [], unpacking: {}, told: null, isNew: false, paused: false},
  browser_sound_start__deps: ['$browserSound'],
  browser_sound_start: function() {
    if (!window.AudioContext || !window.AudioWorkletNode) return console.warn('There is no sound: this browser has none');
    const context = browserSound.context = new AudioContext({sampleRate: 48000, latencyHint: 'interactive'});
    // Browsers keep silent until the player has done something, and nobody listens to a hidden page.
    const go = browserSound.go = () => {
      if (document.hidden || browserSound.paused) context.suspend();
      else if (context.state !== 'running') context.resume().catch(() => {});
    };
    for (const gesture of ['pointerdown', 'pointerup', 'touchend', 'keydown']) window.addEventListener(gesture, go, true);
    context.onstatechange = () => { if (context.state === 'running' && Module.soundStarted) Module.soundStarted(); };
    document.addEventListener('visibilitychange', go);
    // A bad line may need some tries. Browsers remember a script that once didn't come: each try has its own address.
    const load = (tries) => Promise.all([
      fetch('mixer.wasm').then((reply) => reply.arrayBuffer()), context.audioWorklet.addModule('sound.js?' + tries),
    ]).catch((error) => {
      if (tries === 7) throw error;
      return new Promise((next) => setTimeout(next, 500 << tries)).then(() => load(tries + 1));
    });
    load(1).then(([program]) => {
      const mixer = new AudioWorkletNode(context, 'mixer',
        {numberOfInputs: 0, outputChannelCount: [2], processorOptions: {program}});
      mixer.port.onmessage = ({data}) => {
        const told = browserSound.told;
        if (told) mixer.port.postMessage({kind: 'read', told}, [told.report.buffer, told.heard.buffer]);
        browserSound.told = data;
        browserSound.isNew = true;
      };
      mixer.connect(context.destination);
      browserSound.port = mixer.port;
      for (const message of browserSound.waiting.splice(0)) mixer.port.postMessage(message);
    }).catch((error) => {
      console.warn('There is no sound: ' + error.message);
      browserSound.port = {postMessage: () => {}};
    });
  },
  $browserTellSound__deps: ['$browserSound'],
  $browserTellSound: function(message) {
    if (browserSound.port) browserSound.port.postMessage(message);
    else browserSound.waiting.push(message);
  },
  browser_sound_runs__deps: ['$browserSound'],
  browser_sound_runs: function() { return browserSound.port && browserSound.context.state === 'running' ? 1 : 0; },
  browser_sound_pause__deps: ['$browserSound'],
  browser_sound_pause: function(paused) {
    browserSound.paused = Boolean(paused);
    if (browserSound.context) browserSound.go();
  },
  browser_sound_clip__deps: ['$browserTellSound'],
  browser_sound_clip: function(clip, bytes, size, rate, channels, frames, packed) {
    const about = [rate, channels, frames, packed];
    browserTellSound({kind: 'clip', clip, bytes: HEAPU8.slice(bytes, bytes + size), about});
  },
  browser_sound_unpack__deps: ['$browserTellSound'],
  browser_sound_unpack: function(clip, bytes, size) {
    const context = browserSound.context, unpacking = browserSound.unpacking;
    if (!context) return;
    unpacking[clip] = true;
    const silence = () => context.createBuffer(1, 1, 48000);  // what is damaged is over at once
    context.decodeAudioData(HEAPU8.slice(bytes, bytes + size).buffer).catch(silence).then(async (song) => {
      const sides = Array.from({length: Math.min(2, song.numberOfChannels)}, (_, side) => song.getChannelData(side));
      const about = [48000, sides.length, song.length, false];
      // Two seconds at a time, so that neither the picture nor the sound falters.
      for (let from = 0; from < song.length; from += 96000) {
        const samples = new Int16Array(sides.length * Math.min(96000, song.length - from));
        sides.forEach((wave, side) => {
          for (let at = side, frame = from; at < samples.length; at += sides.length, ++frame)
            samples[at] = Math.max(-32768, Math.min(32767, 32768 * wave[frame]));
        });
        browserTellSound({kind: 'clip', clip, bytes: new Uint8Array(samples.buffer), about});
        await new Promise((next) => setTimeout(next));
      }
      delete unpacking[clip];
    });
  },
  browser_sound_unpacks__deps: ['$browserSound'],
  browser_sound_unpacks: function(clip) { return browserSound.unpacking[clip] ? 1 : 0; },
  browser_sound_forget__deps: ['$browserTellSound'],
  browser_sound_forget: function(clip) { browserTellSound({kind: 'forget', clip}); },
  browser_sound_command__deps: ['$browserTellSound'],
  browser_sound_command: function(command, size) {
    browserTellSound({kind: 'command', bytes: HEAPU8.slice(command, command + size)});
  },
  browser_sound_told__deps: ['$browserSound'],
  browser_sound_told: function(report, heard) {  // the size of what analysers heard; -1: nothing new. Copies with targets
    const told = browserSound.told;
    if (!browserSound.isNew) return -1;
    if (report) HEAPU8.set(told.report, report);
    if (heard) {
      HEAPU8.set(told.heard, heard);
      browserSound.isNew = false;
    }
    return told.heard.length;
  },
});
