// A real browser without a window, for tests. It is driven through a pipe, so it needs nothing but Node and Chromium.
import {spawn} from 'node:child_process';
import {mkdtempSync, readFileSync, rmSync, writeFileSync} from 'node:fs';
import {tmpdir} from 'node:os';
import {join} from 'node:path';

const patience = 60_000;  // ms, for a busy machine

export class Browser {
  problems = [];  // what went wrong on the page: errors of scripts and of the game
  lines = [];     // what this page and its game said

  #waiting = new Map();
  #last = 0;
  #rest = '';

  // Positions are those of the page, whose pixels are `scale` device pixels wide.
  static async open({width = 1280, height = 720, scale = 1, touch = false} = {}) {
    const browser = new Browser();
    await browser.#start();
    const screen = {width, height, deviceScaleFactor: scale, mobile: touch};
    await browser.send('Emulation.setDeviceMetricsOverride', screen);
    if (touch) await browser.send('Emulation.setTouchEmulationEnabled', {enabled: true, maxTouchPoints: 5});
    return browser;
  }

  async #start() {
    this.profile = mkdtempSync(join(tmpdir(), 'brackenfold-page-'));
    this.process = spawn('chromium', [
      '--headless=new', ...(process.getuid?.() === 0 ? ['--no-sandbox'] : []), '--no-first-run', '--disable-sync',
      '--disable-background-networking', '--disable-component-update', '--remote-debugging-pipe',
      `--user-data-dir=${this.profile}`,
      '--ignore-certificate-errors',  // the local world signs its own
      '--use-angle=swiftshader', '--enable-unsafe-swiftshader',
    ], {stdio: ['ignore', 'ignore', 'ignore', 'pipe', 'pipe']});
    this.process.on('error', () => this.#end('chromium is missing'));
    this.process.on('exit', () => this.#end('the browser ended'));
    this.process.stdio[4].on('data', (data) => {
      const messages = (this.#rest + data).split('\0');
      this.#rest = messages.pop();
      for (const message of messages) this.#hear(JSON.parse(message));
    });
    const {targetId} = await this.send('Target.createTarget', {url: 'about:blank'});
    const {sessionId} = await this.send('Target.attachToTarget', {targetId, flatten: true});
    this.session = sessionId;
    await this.send('Runtime.enable');
    await this.send('Page.enable');
  }

  #end(problem) {
    for (const call of this.#waiting.values()) call.reject(new Error(problem));
    this.#waiting.clear();
  }

  send(method, params = {}, sessionId = this.session) {
    const id = ++this.#last;
    this.process.stdio[3].write(JSON.stringify({id, method, params, sessionId: sessionId || undefined}) + '\0');
    return new Promise((resolve, reject) => this.#waiting.set(id, {resolve, reject}));
  }

  #hear(message) {
    const call = this.#waiting.get(message.id);
    this.#waiting.delete(message.id);
    if (call) return message.error ? call.reject(new Error(message.error.message)) : call.resolve(message.result);
    const news = message.params;
    if (message.method === 'Runtime.exceptionThrown') {
      this.problems.push(news.exceptionDetails.exception?.description ?? news.exceptionDetails.text);
    } else if (message.method === 'Runtime.consoleAPICalled') {
      const line = news.args.map((part) => part.value ?? part.description).join(' ');
      this.lines.push(line);
      if (news.type === 'error') this.problems.push(line);
    }
  }

  async visit(url) {
    this.lines = [];
    await this.send('Page.navigate', {url});
    await this.until(`document.readyState === 'complete'`, 'the page is here');
  }

  async ask(expression) {
    const {result, exceptionDetails} =
      await this.send('Runtime.evaluate', {expression, awaitPromise: true, returnByValue: true});
    if (exceptionDetails) throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text);
    return result.value;
  }

  // Waits until the page's answer is true, or something went wrong.
  async until(expression, what = expression) {
    for (const start = Date.now(); !(await this.ask(expression));) {
      if (this.problems.length) throw new Error(this.problems.join('\n'));
      if (Date.now() - start > patience) throw new Error(`waited in vain until ${what}`);
      await new Promise((next) => setTimeout(next, 50));
    }
  }

  // Waits for a line that begins like this.
  async line(start) {
    for (const from = Date.now(); !this.lines.some((line) => line.startsWith(start));) {
      if (this.problems.length) throw new Error(this.problems.join('\n'));
      if (Date.now() - from > patience) throw new Error(`waited in vain for the line ${start}`);
      await new Promise((next) => setTimeout(next, 50));
    }
  }

  // A key by its name, like "Enter", or by its letter and place, like "w" and "KeyW".
  press(key, code = key, number = 0) {
    const text = key === 'Enter' ? '\r' : key.length === 1 ? key : undefined;
    return this.send('Input.dispatchKeyEvent', {type: 'keyDown', key, code, text, windowsVirtualKeyCode: number});
  }
  release(key, code = key) { return this.send('Input.dispatchKeyEvent', {type: 'keyUp', key, code}); }
  async tap(key) {
    const code = key.length === 1 ? `Key${key.toUpperCase()}` : key;
    await this.press(key, code);
    await this.release(key, code);
  }
  type(text) { return this.send('Input.insertText', {text}); }

  async click(x, y) {
    for (const type of ['mouseMoved', 'mousePressed', 'mouseReleased'])
      await this.send('Input.dispatchMouseEvent', {type, x, y, button: 'left', clickCount: 1});
  }

  async touch(x, y) {
    await this.send('Input.dispatchTouchEvent', {type: 'touchStart', touchPoints: [{x, y}]});
    await this.send('Input.dispatchTouchEvent', {type: 'touchEnd', touchPoints: []});
  }
  // What phones and input methods write: it may still change, until type() or a key ends it.
  compose(text) {
    return this.send('Input.imeSetComposition', {text, selectionStart: text.length, selectionEnd: text.length});
  }

  async picture(file) {
    const {data} = await this.send('Page.captureScreenshot');
    writeFileSync(file, Buffer.from(data, 'base64'));
  }

  // The page's own process, and the one that draws for it: their ids.
  async processes() {
    const {processInfo} = await this.send('SystemInfo.getProcessInfo', {}, null);
    processInfo.sort((a, b) => b.cpuTime - a.cpuTime);  // spare ones have done nothing yet
    return ['renderer', 'GPU'].map((type) => processInfo.find((each) => each.type === type).id);
  }

  // The share of pixels in a box that differ between two pictures; 0 for a picture that isn't whole yet.
  changed(before, after, [x, y, width, height]) {
    const urls = [before, after].map((file) => `data:image/png;base64,${readFileSync(file, 'base64')}`);
    return this.ask(`(async () => {
      const pen = new OffscreenCanvas(${width}, ${height}).getContext('2d', {willReadFrequently: true});
      const pixels = [];
      for (const url of ${JSON.stringify(urls)}) {
        const picture = new Image();
        picture.src = url;
        if (!await picture.decode().then(() => true, () => false)) return 0;
        pen.drawImage(picture, ${-x}, ${-y});
        pixels.push(pen.getImageData(0, 0, ${width}, ${height}).data);
      }
      const differs = (i) => [0, 1, 2].some((k) => Math.abs(pixels[0][i + k] - pixels[1][i + k]) > 24);
      let count = 0;
      for (let i = 0; i < pixels[0].length; i += 4) count += differs(i);
      return count / ${width * height};
    })()`);
  }

  async close() {
    const gone = new Promise((done) => this.process.on('exit', done));
    this.session = undefined;
    this.send('Browser.close').catch(() => {});
    await gone;
    rmSync(this.profile, {recursive: true, force: true, maxRetries: 5});
  }
}
