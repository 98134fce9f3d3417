// Opens the game's page in a real browser without a window, and fails when anything goes wrong there.
//     node tests/web/open_page.mjs https://localhost:7443 [picture.png]
// It talks to the browser through a pipe, so it needs nothing but Node and Chromium.
import {spawn} from 'node:child_process';
import {mkdtempSync, rmSync, writeFileSync} from 'node:fs';
import {tmpdir} from 'node:os';
import {join} from 'node:path';

const [url, picture] = process.argv.slice(2);
const patience = 60_000;  // ms, for a busy machine
const profile = mkdtempSync(join(tmpdir(), 'brackenfold-page-'));
const browser = spawn('chromium', [
  '--headless=new', '--no-sandbox', '--no-first-run', '--remote-debugging-pipe', `--user-data-dir=${profile}`,
  '--ignore-certificate-errors',  // the local world signs its own
  '--use-angle=swiftshader', '--enable-unsafe-swiftshader', '--window-size=1280,720',
], {stdio: ['ignore', 'ignore', 'ignore', 'pipe', 'pipe']});

const waiting = new Map();
const problems = [];
let rest = '';
let last = 0;

function send(method, params = {}, sessionId = undefined) {
  const id = ++last;
  browser.stdio[3].write(JSON.stringify({id, method, params, sessionId}) + '\0');
  return new Promise((resolve, reject) => waiting.set(id, {resolve, reject}));
}

function hear(message) {
  const call = waiting.get(message.id);
  waiting.delete(message.id);
  if (call) return message.error ? call.reject(new Error(message.error.message)) : call.resolve(message.result);
  const news = message.params;
  if (message.method === 'Runtime.exceptionThrown') {
    problems.push(news.exceptionDetails.exception?.description ?? news.exceptionDetails.text);
  } else if (message.method === 'Runtime.consoleAPICalled') {
    const line = news.args.map((part) => part.value ?? part.description).join(' ');
    console.log(`  page: ${line}`);
    if (news.type === 'error') problems.push(line);
  }
}

browser.stdio[4].on('data', (data) => {
  const messages = (rest + data).split('\0');
  rest = messages.pop();
  for (const message of messages) hear(JSON.parse(message));
});

async function play() {
  const {targetId} = await send('Target.createTarget', {url: 'about:blank'});
  const {sessionId} = await send('Target.attachToTarget', {targetId, flatten: true});
  const ask = async (expression) =>
    (await send('Runtime.evaluate', {expression, awaitPromise: true, returnByValue: true}, sessionId)).result.value;
  await send('Runtime.enable', {}, sessionId);
  await send('Page.enable', {}, sessionId);
  await send('Page.navigate', {url}, sessionId);

  // The game has drawn when its canvas shows more than one colour.
  const drawn = `new Promise((done) => requestAnimationFrame(() => {
    const copy = document.createElement('canvas');
    const game = document.getElementById('game');
    if (!game || !game.width) return done(false);
    copy.width = copy.height = 64;
    const pen = copy.getContext('2d');
    pen.drawImage(game, 0, 0, 64, 64);
    const pixels = new Uint32Array(pen.getImageData(0, 0, 64, 64).data.buffer);
    done(new Set(pixels).size > 1);
  }))`;
  while (problems.length === 0 && !(await ask(drawn))) await new Promise((next) => setTimeout(next, 200));
  if (picture) {
    const {data} = await send('Page.captureScreenshot', {}, sessionId);
    writeFileSync(picture, Buffer.from(data, 'base64'));
  }
}

const late = new Promise((_, reject) => setTimeout(() => reject(new Error('the game drew nothing in time')), patience));
const ended = new Promise((_, reject) => {
  browser.on('error', () => reject(new Error('chromium is missing')));
  browser.on('exit', () => reject(new Error('the browser ended')));
});
await Promise.race([play(), late, ended]).catch((error) => problems.push(error.message));
browser.removeAllListeners('exit');
const gone = new Promise((done) => browser.on('exit', done));
browser.kill();
await gone;
rmSync(profile, {recursive: true, force: true, maxRetries: 5});
for (const problem of problems) console.error(`The page failed: ${problem}`);
if (problems.length === 0) console.log('The page opens and draws.');
process.exit(problems.length === 0 ? 0 : 1);
