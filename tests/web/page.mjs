// Plays the page around the game in a real browser: signs in by every road, and looks at what the player is told.
//     node tests/web/page.mjs BUILD [FOLDER FOR PICTURES]
import {Browser} from './browser.mjs';
import {World} from './world.mjs';

const [build, pictures] = process.argv.slice(2);
const world = await World.start(build, 'build/web/page');
const browser = await Browser.open();

const shown = (id) => `document.getElementById('${id}').offsetParent !== null && !document.getElementById('${id}').disabled`;
const says = (text) => browser.until(`document.getElementById('notice').textContent === ${JSON.stringify(text)}`, text);
async function press(id) {
  await browser.until(shown(id), `${id} can be pressed`);
  await browser.ask(`document.getElementById('${id}').click()`);
}
async function write(id, text) {
  await browser.until(shown(id), `${id} can be written to`);
  await browser.ask(`document.getElementById('${id}').focus()`);
  await browser.ask(`document.getElementById('${id}').select()`);
  await browser.type(text);
}
async function signIn(email, password) {
  await write('email', email);
  await write('password', password);
  await browser.press('Enter');
}
const picture = async (name) => pictures && browser.picture(`${pictures}/${name}.png`);
const entered = () => browser.until(`document.getElementById('start').classList.contains('gone')`, 'the world has opened');

const own = (path, action) => browser.ask(`fetch('${path}', {method: 'POST', headers: {'Content-Type': 'application/json'},
  body: '{"action": "${action}"}'}).then((reply) => reply.json())`);

// Runs in each page before its own scripts, until the returned function is called.
async function meddle(source) {
  const {identifier} = await browser.send('Page.addScriptToEvaluateOnNewDocument', {source: `{${source}}`});
  return () => browser.send('Page.removeScriptToEvaluateOnNewDocument', {identifier});
}

// In a hidden page no picture fades in, so that none would ever go: none may come.
async function lookAway() {
  const calm = await meddle(`
    const {setInterval} = window;
    window.rounds = 0;
    window.setInterval = (call, time) => setInterval(() => { call(), rounds += time > 9000; }, Math.min(time, 1000));`);
  await browser.visit(world.url);
  await calm();
  const {targetId} = await browser.send('Target.createTarget', {url: 'about:blank'}, null);
  await browser.until(`document.hidden`, 'another tab covers the page');
  await browser.ask(`rounds = 0`);
  await browser.until(`rounds > 5`, 'it was time for some pictures');
  const pictures = await browser.ask(`document.querySelectorAll('#gallery canvas').length`);
  if (pictures > 3) throw new Error(`${pictures} pictures gather in a hidden page`);
  await browser.send('Target.closeTarget', {targetId}, null);
}

// Who has been in the world as a guest may go on, or keep the character by an address: the game leads back here for it.
// The page need not have known at first who it is.
async function keepGuest() {
  const calm = await meddle(`
    const {fetch} = window;
    let lost = 0;
    window.fetch = (path, ...more) => path === '/api/session' && !lost++ ? Promise.reject('lost') : fetch(path, ...more);`);
  await browser.visit(world.url);
  await says('Connection unavailable');
  await calm();
  await press('guest');
  await browser.line('ENTRY_CHARACTER_READY');
  await browser.until(`localStorage.guest !== undefined`, 'the page notes who plays');
  const {name} = await own('/api/character-name', 'read'), {items} = await own('/api/inventory', 'list');
  await browser.visit(world.url);
  await browser.until(`document.getElementById('guest').textContent === 'Go on as guest'`);
  await browser.line('WEB_STARTUP_READY');  // from now on the game listens, too
  await signIn('robin@example.com', 'whatever it was');
  await browser.until(`document.querySelector('#farewell[open] p')?.textContent.startsWith('${name} is a guest.')`, 'a question');
  await picture('farewell');
  await browser.press('Escape', 'Escape', 27);
  await says('New? Your email is enough.');
  await browser.ask(`BrackenfoldBoot.keep('${name}')`);
  await browser.visit(world.url);
  await says(`Give an email address, and ${name} stays yours.`);
  await write('own-email', 'finch@example.com');
  await browser.press('Enter');
  await says('Check your email. Enter the code and choose a password.');
  await browser.visit(world.url);  // phones drop the page while one reads the mail
  await says('Check your email. Enter the code and choose a password.');
  await write('code', await world.told('finch@example.com: '));
  await write('new-password', 'a long password');
  await browser.press('Enter');
  await entered();
  const kept = await own('/api/character-name', 'read'), bag = await own('/api/inventory', 'list');
  const same = kept.registered && kept.name === name && bag.items.length === items.length;
  if (!same) throw new Error(`${name} isn't who was kept: ${JSON.stringify(kept)}`);
}

// A file that doesn't come is told, and a new try asks for nothing else. The buttons stay where they are meanwhile, and
// the bar on the way into the world never runs back.
async function loadAgain() {
  const calm = await meddle(`
    const {fetch, console} = window;
    window.asked = [];
    window.console.error = console.log;
    window.fetch = (path, ...more) => {
      const again = asked.includes(path);
      asked.push(path);
      return /^(game.pack|mixer.wasm)$/.test(path) && !again ? Promise.reject(new Error('lost')) : fetch(path, ...more);
    };`);
  const place = `JSON.stringify(document.getElementById('guest').getBoundingClientRect())`;
  await browser.visit(world.url);
  await browser.until(shown('guest'), 'guests may enter');
  await says('The game could not be loaded. Please try again.');
  await calm();
  const before = await browser.ask(place);
  await browser.ask(`
    window.steps = [];
    const bar = document.getElementById('progress');
    new MutationObserver(() => steps.push(Number(bar.getAttribute('aria-valuenow')))).observe(bar, {attributes: true}); 0`);
  await press('guest');
  await browser.line('WEB_STARTUP_READY');
  if (await browser.ask(place) !== before) throw new Error('the buttons jump when the game has come');
  await browser.line('ENTRY_CHARACTER_READY');
  const steps = await browser.ask('steps');
  if (steps.some((step, i) => step < steps[i - 1])) throw new Error(`the bar runs back: ${steps}`);
  const asked = await browser.ask(`asked.filter((path) => path.startsWith('game.')).sort().join(' ')`);
  if (asked !== 'game.pack game.pack game.wasm') throw new Error(`asked for ${asked}`);
  await browser.until(`asked.filter((path) => path === 'mixer.wasm').length === 2`, 'the sound has come, too');

  await entered();
  const breaks = (file) => browser.ask(`dispatchEvent(new ErrorEvent('error', {filename: ${JSON.stringify(file)}}))`);
  for (const elsewhere of ['', 'user-script:2', 'chrome-extension://a/b.js', new URL('page.js', world.url).href])
    await breaks(elsewhere);
  await entered();
  await breaks(new URL('game.js?2', world.url).href);
  await says('Something broke. Reload the page to go on.');
  browser.lines = [];
  await press('guest');  // does that
  await browser.line('WEB_STARTUP_READY');
}

// It is named in the address, and tells nothing of its way into the world.
async function enterEarlierBuild() {
  await browser.visit(new URL('?build=general-chat-v1', world.url).href);
  await browser.line('WEB_STARTUP_READY');
  await browser.ask(`BrackenfoldBoot.stage = (percent) => { if (percent === 60) console.error('a step was told'); }; 0`);
  await press('enter');
  await browser.line('ENTRY_CHARACTER_READY');
}

async function play() {
  await meddle(`delete AbortSignal.timeout;`);  // as on a phone of some years ago
  await browser.visit(world.url);
  await says('New? Your email is enough.');
  await browser.line('WEB_STARTUP_READY');
  await picture('start');

  const music = `document.getElementById('music')`;
  const plays = (text) => browser.until(`${music}.textContent === 'Music: ${text}'`);
  await plays('Play');  // browsers wait for the player
  const {x, y} = await browser.ask(`${music}.getBoundingClientRect().toJSON()`);
  await browser.click(x + 9, y + 9);
  await plays('On');

  await browser.ask(`document.activeElement.blur()`);
  await browser.press('Tab', 'Tab', 9);
  await browser.until(`document.activeElement !== document.body`, 'the keyboard leads to the controls');
  await signIn('not an address', '');
  await says('Enter a valid email address.');
  await signIn('mira@example.com', '');
  await says('Check your email. Enter the code and choose a password.');
  await write('code', '1234');
  await write('new-password', 'a long password');
  await browser.press('Enter');
  await says('Enter the eight-digit code and a password of 12–128 characters.');
  await write('code', '00000000');
  await browser.press('Enter');
  await browser.until(`document.getElementById('code').value === '' && ${shown('code')}`, 'a wrong code is refused');
  await write('code', await world.told('mira@example.com: '));  // the password is still there
  await picture('register');
  await browser.ask(`{
    const {fetch} = window;
    let lost = false;
    window.fetch = async (path, request) => {
      if (!path.endsWith('/finish')) return fetch(path, request);
      if (lost) return new Response('{"error": "Session expired"}', {status: 401});  // there is an account all the same
      lost = await fetch(path, request);
      throw new Error('the answer is lost');
    };
  } 0`);
  await press('finish');
  await says('Connection unavailable');
  await write('code', '00000000');
  await press('finish');
  await entered();

  await browser.visit(world.url);
  await press('sign-out');
  await says('New? Your email is enough.');
  await signIn('mira@example.com', 'a wrong password');
  await says("Email or password isn't right. Check both and try again.");
  await signIn('mira@example.com', 'a long password');
  await entered();

  const calm = await meddle(`
    const {getContext} = HTMLCanvasElement.prototype;
    HTMLCanvasElement.prototype.getContext = function(kind, ...more) {
      return kind === 'webgl2' ? null : getContext.call(this, kind, ...more);
    };`);
  await browser.visit(world.url);
  await press('enter');
  await browser.until(shown('enter'), 'nobody waits for a game that can\'t be drawn');
  await says('This browser can\'t draw the game: it needs WebGL 2.');
  await calm();

  // A link on another site takes nobody's account away.
  await browser.visit(`data:text/html,<a href="${new URL('/api/session', world.url)}">Win a horse</a>`);
  await browser.until(`document.querySelector('a') !== null`, 'the link is there');
  await browser.ask(`document.querySelector('a').click()`);
  await browser.until(`location.protocol === 'https:' && document.readyState === 'complete'`, 'the link was followed');
  await browser.visit(world.url);
  await browser.until(shown('enter'), 'the account is known');
  await browser.line('WEB_STARTUP_READY');
  await picture('welcome-back');
  await press('sign-out');
  await says('New? Your email is enough.');
  await lookAway();
  await loadAgain();
  await keepGuest();
  await enterEarlierBuild();
  await browser.visit(world.url);
  await browser.line('WEB_STARTUP_READY');  // or the end of the world interrupts the game on its way
  await world.stop();
  await press('sign-out');
  await says('Connection unavailable');
}

let failed = 0;
await play().catch(async (error) => {
  failed = 1;
  await picture('failed');
  console.error(`The page failed: ${error.message}`);
});
await browser.close();
await world.stop();
if (!failed) console.log('The page signs players in and opens the world.');
process.exit(failed);
