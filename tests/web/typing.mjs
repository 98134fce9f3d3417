// Writes in the game's chat as phones and input methods do, in a real browser with a touch screen.
//     node tests/web/typing.mjs BUILD [FOLDER FOR PICTURES]
import {mkdtempSync, rmSync} from 'node:fs';
import {tmpdir} from 'node:os';
import {join} from 'node:path';
import {Browser} from './browser.mjs';
import {World} from './world.mjs';

const [build, pictures] = process.argv.slice(2);
const world = await World.start(build, 'build/web/page', {companions: {companions: []}});
const browser = await Browser.open({width: 390, height: 844, touch: true});
const picture = async (name) => pictures && browser.picture(`${pictures}/${name}.png`);

// Notes what leaves for the world, and during which of the player's own events a keyboard was asked for: phones open
// none at other times.
await browser.send('Page.addScriptToEvaluateOnNewDocument', {source: `
  window.sent = '';
  window.keyboards = [];
  const {send} = WebSocket.prototype, {focus} = HTMLElement.prototype;
  WebSocket.prototype.send = function(data) {
    sent += typeof data === 'string' ? data : new TextDecoder().decode(data);
    return send.call(this, data);
  };
  HTMLElement.prototype.focus = function(...how) {
    if (this.id !== 'game') keyboards.push(window.event ? window.event.type : 'none');
    return focus.apply(this, how);
  };`});

const chat = [197, 813], sendButton = [346, 813];
const hears = (text) => browser.until(`sent.includes(${JSON.stringify(text)})`, `the world hears "${text}"`);
async function openChat() {
  await browser.ask(`keyboards.length = 0`);
  await browser.touch(...chat);
  await browser.until(`keyboards.length > 0`, 'a keyboard opens');
  const when = await browser.ask('keyboards');
  if (when.some((event) => event !== 'touchend')) throw new Error(`a keyboard was asked for during: ${when}`);
}
// Until the line has gone out and the chat is closed, which puts the keyboard away.
const closed = () => browser.until(`document.activeElement === document.body`, 'the chat closes');

// Whoever walks sees the ground move.
async function walks() {
  const folder = mkdtempSync(join(tmpdir(), 'brackenfold-walk-'));
  const [before, after] = ['before', 'after'].map((name) => join(folder, name));
  await browser.picture(before);
  await new Promise((next) => setTimeout(next, 700));
  await browser.picture(after);
  const share = await browser.changed(before, after, [20, 420, 350, 150]);
  rmSync(folder, {recursive: true});
  return share > 0.3;
}

async function play() {
  await browser.visit(world.url);
  await browser.until(`document.getElementById('guest').offsetParent !== null`, 'guests may enter');
  // The page may be enlarged; the game fits the screen.
  await browser.send('Input.synthesizePinchGesture', {x: 195, y: 300, scaleFactor: 1.6, relativeSpeed: 800});
  await browser.ask(`document.getElementById('guest').click()`);
  await browser.line('ENTRY_CHARACTER_READY');

  // On a Mac nobody tells which letters are let go while Command is down.
  await browser.press('Meta', 'MetaLeft');
  await browser.press('s', 'KeyS');
  if (!await walks()) throw new Error('S leads nowhere');
  await browser.release('Meta', 'MetaLeft');
  await new Promise((next) => setTimeout(next, 500));
  if (await walks()) throw new Error('the figure walks on for ever');

  await openChat();
  await browser.compose('hel');
  await browser.compose('hello');
  await browser.type('hello ');
  await browser.compose('world');
  await picture('composing');
  await browser.press('Enter', '');  // on a screen it has no place
  await hears('hello world');
  await closed();

  await openChat();
  await browser.compose('こんに');
  await browser.press('Process', 'Enter', 229);  // the input method's, to confirm the word
  await browser.type('今日は');
  await browser.compose('みんな');
  await browser.touch(...sendButton);
  await hears('今日はみんな');
  await closed();

  await openChat();
  await browser.type('potions?');
  await browser.press('Enter', 'NumpadEnter');
  await hears('potions?');
  await closed();

  // Whoever puts the keyboard away wants the room, until they tap the field again.
  await openChat();
  const asked = await browser.ask('keyboards.length');
  for (const height of [500, 844]) {
    await browser.ask(`void Object.defineProperty(window, 'visualViewport',
                                                  {configurable: true, value: {height: ${height}, offsetTop: 0}})`);
    await new Promise((next) => setTimeout(next, 300));
    await picture(`room-${height}`);
  }
  if (await browser.ask('keyboards.length') !== asked) throw new Error('the keyboard came back by itself');
  await browser.touch(150, 813);
  await browser.until(`keyboards.length > ${asked}`, 'the keyboard comes back');
}

let failed = 0;
await play().catch(async (error) => {
  failed = 1;
  await picture('failed');
  console.error(`Writing failed: ${error.message}`);
});
await browser.close();
await world.stop();
if (!failed) console.log('Phones and input methods write what was meant.');
process.exit(failed);
