// The page around the game: fetches it, signs the player in meanwhile, and asks it to enter the world.
// The game answers through BrackenfoldBoot.
import {offerDocuments} from './documents.js';
import {hangPictures} from './gallery.js';

const $ = (id) => document.getElementById(id);
const steps = ['sign-in', 'keep', 'register', 'signed-in'];

const notLoaded = 'The game could not be loaded. Please try again.';
// Why nobody can play here; empty: everybody can.
let hopeless = document.createElement('canvas').getContext('webgl2')
  ? '' : 'This browser can\'t draw the game: it needs WebGL 2.';
let loading = null;    // the game on its way, or here; null: it didn't come
let ready = false;     // the game waits for a player
let entering = false;  // the player waits for the game
let drawing = false;   // the game shows its own messages, behind this page
let playing = false;   // it has the screen
let broken = false;    // only a new page helps it
let nonce = '';        // of a registration that waits for its code: awaitCode()
let guest = null;      // the account, if it is one; null: nobody could tell yet

function show(step) {
  for (const id of steps) $(id).hidden = id !== step;
}

function say(text, bad = false) {
  $('notice').textContent = text;
  $('notice').classList.toggle('bad', bad);
}

// The bar leads from the first byte into the world, and never runs back; null: there is nothing to wait for.
let reached = 0;

function progress(percent) {
  $('progress').classList.toggle('idle', percent === null);
  if (percent === null) return reached = 0;
  reached = Math.max(reached, percent);
  $('progress').setAttribute('aria-valuenow', Math.round(reached));
  $('progress').firstElementChild.style.width = `${reached}%`;
}

function busy(on) {
  for (const control of document.querySelectorAll('#panel form *, #signed-in button')) control.disabled = on;
}

// ---------------------------------------------------------------- the account

// A reply's object, or an Error whose message is for the player.
async function api(path, body = {}) {
  const patience = new AbortController();  // AbortSignal.timeout is unknown to phones that play well otherwise
  setTimeout(() => patience.abort(), 15000);
  let reply;
  try {
    reply = await fetch(path, {
      method: 'POST', cache: 'no-store', redirect: 'error', signal: patience.signal,
      headers: {'Content-Type': 'application/json'}, body: JSON.stringify(body),
    });
  } catch (error) {
    throw new Error('Connection unavailable');
  }
  const answer = await reply.json().catch(() => null);
  if (!reply.ok) throw Object.assign(new Error(answer?.error || 'Service unavailable'), {status: reply.status});
  return answer;
}

// Whoever has no session gets one as a guest, also after one has expired.
async function openSession() {
  const account = await api('/api/session');
  know(account);
  return account;
}

function know(account) {
  guest = account.registered ? '' : account.id;
}

// One step of signing in at a time; what goes wrong is shown.
async function attempt(text, step) {
  busy(true);
  say(text);
  try {
    await step();
  } catch (error) {
    say(error.message, true);
  } finally {
    if (!entering) busy(false);
  }
}

// Everybody begins as a guest. Only who has been in the world has somebody to go on as, or to keep.
const notes = (() => { try { return localStorage; } catch (error) { return {}; } })();
const invitation = 'New? Your email is enough.';

const knowsGuest = () => guest && notes.guest === guest;

function greet(account) {
  know(account);
  const known = knowsGuest(), kept = known && notes.keeps;
  delete notes.keeps;
  $('greeting').textContent = account.registered ? 'Welcome back' : 'Brackenfold';
  $('guest').textContent = known ? 'Go on as guest' : 'Explore as guest';
  show(account.registered ? 'signed-in' : kept ? 'keep' : 'sign-in');
  if (!loading) return stop(hopeless || notLoaded);
  say(account.registered ? '' : kept ? wayToKeep(kept) : invitation);
  if (account.registered || !tab.nonce) return;
  $('email').value = tab.email;
  awaitCode(tab.nonce);
}

const wayToKeep = (name) => `Give an email address, and ${name} stays yours.`;

// Whoever signs in to an account leaves a guest behind for good, and is asked first, by name.
async function mayLoseGuest() {
  if (!knowsGuest()) return true;
  const {name} = await api('/api/character-name', {action: 'read'}), dialog = $('farewell');
  dialog.querySelector('h2').textContent = name;
  dialog.querySelector('p').textContent =
    `${name} is a guest. Without an email address this character can't come back.`;
  dialog.querySelector('button').textContent = `Keep ${name}`;
  dialog.returnValue = '';
  dialog.showModal();
  await new Promise((answered) => dialog.addEventListener('close', answered, {once: true}));
  const keeps = dialog.returnValue === 'keep';
  if (keeps) show('keep');
  say(keeps ? wayToKeep(name) : invitation);
  return dialog.returnValue === 'go';
}

// Phones may drop the page while one reads the mail. Its tab still knows then what was asked for.
const tab = (() => { try { return sessionStorage; } catch (error) { return {}; } })();

function awaitCode(asked) {
  nonce = tab.nonce = asked;
  if (!nonce) return;
  tab.email = $('email').value;
  show('register');
  say('Check your email. Enter the code and choose a password.');
}

function takeNonce(answer) {
  if (typeof answer?.nonce !== 'string' || answer.nonce.length !== 36) throw new Error('Invalid verification response.');
  awaitCode(answer.nonce);
}

const isAddress = (text) => /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(text);

function sendCode(text) {
  return attempt(text, async () => takeNonce(await api('/api/register/email/start', {email: $('email').value})));
}

async function enterByEmail(email, password) {
  const answer = await api('/api/email/entry', {email, password});
  if (answer?.stage !== 'signed_in') return takeNonce(answer);
  greet(answer.account);
  enter();
}

$('sign-in').addEventListener('submit', (event) => {
  event.preventDefault();
  const email = $('email').value, password = $('password').value;
  if (!isAddress(email)) return say('Enter a valid email address.', true);
  $('password').value = '';
  attempt('Checking your sign-in…', async () => {
    await openSession();
    if (password && !await mayLoseGuest()) return;
    await enterByEmail(email, password);
  }).then(() => nonce && $('code').focus());
});

$('keep').addEventListener('submit', (event) => {
  event.preventDefault();
  $('email').value = $('own-email').value;
  if (!isAddress($('email').value)) return say('Enter a valid email address.', true);
  sendCode('Sending a verification code…').then(() => nonce && $('code').focus());
});

$('register').addEventListener('submit', (event) => {
  event.preventDefault();
  const code = $('code').value, password = $('new-password').value;
  if (!/^\d{8}$/.test(code) || password.length < 12)
    return say('Enter the eight-digit code and a password of 12–128 characters.', true);
  $('code').value = '';
  attempt('Verifying your email…', async () => {
    const answer = await api('/api/register/email/finish', {nonce, code, password}).catch((error) => {
      if (error.status !== 401) throw error;
    });
    $('new-password').value = '';
    awaitCode('');
    if (!answer) {  // it had worked before, and only the answer was lost
      await openSession();
      return enterByEmail($('email').value, password);
    }
    greet(answer.account);
    enter();
  }).then(() => nonce && $('code').focus());
});

$('resend').addEventListener('click', () => sendCode('Sending a new verification code…'));

for (const button of document.querySelectorAll('.back')) button.addEventListener('click', () => {
  $('new-password').value = '';
  awaitCode('');
  show('sign-in');
  say(invitation);
});

$('sign-out').addEventListener('click', () => attempt('Signing out…', async () => {
  await api('/api/sign-out');
  greet(await openSession());
}));

// ---------------------------------------------------------------- into the world

function enter() {
  if (broken) return location.reload();
  if (hopeless) return stop(hopeless);
  entering = true;
  busy(true);
  if (!ready) {
    load();
    return say('Almost there: the world is still on its way…');
  }
  say('Off you go! Opening the gate…');
  // A wish that still stands means that the game is busy with it: then it starts anew.
  if (BrackenfoldBoot.requestEntry) dispatchEvent(new Event('brackenfold-entry-retry'));
  BrackenfoldBoot.requestEntry = true;
}

for (const button of document.querySelectorAll('.guest')) button.addEventListener('click', enter);
$('enter').addEventListener('click', enter);

const patience = 15000;  // ms, for the world to appear; then the game itself offers the ways back

// A page that two fingers have enlarged would leave the game so, which has all gestures: a new scale undoes it.
function shrink() {
  const view = document.querySelector('meta[name=viewport]'), usual = view.content;
  view.content = usual.replace('initial-scale=1', 'initial-scale=2');
  view.content = usual;
}

function play() {
  if (playing) return;
  entering = false;
  playing = true;
  shrink();
  $('start').classList.add('gone');
  $('game').focus();
}

function stop(text) {
  entering = drawing = playing = false;
  busy(false);
  progress(null);
  $('start').classList.remove('gone');
  say(text, true);
}

window.BrackenfoldBoot = {
  requestEntry: false,
  musicOff: false,
  build: new URLSearchParams(location.search).get('build') ?? '',  // an earlier one; a wrong name lists them all
  setReady() {
    ready = true;
    $('music').disabled = false;
    showMusic();
    if (entering) return enter();
    progress(100);
    progress(null);
  },
  stage(percent, text) {
    if (playing) return;
    progress(percent);
    say(text);
  },
  gameReady() {
    drawing = true;
    setTimeout(() => drawing && play(), patience);
  },
  async entered() {
    play();
    if (guest === null) await openSession();
    if (guest) notes.guest = guest;
  },
  keep(name) {  // the game comes back to this page, to ask for an address
    notes.keeps = name;
  },
  fail(text) {
    if (!ready) hopeless = text;
    if (drawing) play();  // it says so itself, and offers ways on
    else stop(text);
  },
};

// The game plays while the player signs in, once the browser lets it: that is at the first touch or key. If it meets
// this button, it turns the music on, not off.
let heard = false;

function showMusic() {
  $('music').textContent = `Music: ${BrackenfoldBoot.musicOff ? 'Off' : heard ? 'On' : 'Play'}`;
}

function soundStarted() {
  const untilClicked = 300;  // ms after the finger is lifted
  setTimeout(() => { heard = true, showMusic(); }, untilClicked);
}

$('music').addEventListener('click', () => {
  if (!heard && !BrackenfoldBoot.musicOff) return;
  BrackenfoldBoot.musicOff = !BrackenfoldBoot.musicOff;
  showMusic();
});

// ---------------------------------------------------------------- the game

// As the links in index.html ask. Safari would fetch a file anew for any other way of asking.
const asLinked = {mode: 'no-cors', credentials: 'include'};
const wayLoaded = 60;  // percent: from there on the game tells its own steps
const sizes = {}, come = {};  // of the large files, in bytes

async function fetchFile(path) {
  come[path] = 0;
  const reply = await fetch(path, asLinked);
  if (!reply.ok) throw new Error(`${path}: ${reply.status}`);
  const pieces = [];
  for (const reader = reply.body.getReader(); ;) {
    const {done, value} = await reader.read();
    if (done) return new Uint8Array(await new Blob(pieces).arrayBuffer());
    pieces.push(value);
    come[path] += value.length;
    const [here, whole] = [come, sizes].map((files) => Object.values(files).reduce((sum, size) => sum + size, 0));
    if (loading && whole) progress(wayLoaded * Math.min(here / whole, 1));
  }
}

// What is here, or on its way, is never asked for again: another try fetches what didn't come.
const parts = new Map();
let tries = 0;

function once(part, get) {
  if (!parts.has(part)) parts.set(part, get().catch((error) => {
    parts.delete(part);
    throw error;
  }));
  return parts.get(part);
}

async function startGame() {
  // Some browsers never ask again for a script that once didn't come: each try has an address of its own.
  const [{default: createGame}, wasmBinary, gamePackage] = await Promise.all([
    once('game.js', () => import(`./game.js?${++tries}`)),
    ...['game.wasm', 'game.pack'].map((path) => once(path, () => fetchFile(path))),
    once('sizes.json', async () => Object.assign(sizes, await (await fetch('sizes.json', asLinked)).json())),
  ]);
  parts.clear();
  await createGame(
    {canvas: $('game'), wasmBinary, gamePackage, soundStarted, print: console.log, printErr: console.error});
}

function load() {
  loading ??= startGame().catch((error) => {
    console.error(error);
    loading = null;
    stop(notLoaded);
  });
}

// What breaks in the game leaves a picture that stands still. Browsers, their extensions and apps that show the page have
// scripts in it, too.
addEventListener('error', ({filename}) => {
  if (!ready || !/\/game\.(js|wasm)/.test(filename)) return;
  broken = true;
  stop('Something broke. Reload the page to go on.');
});

$('game').addEventListener('contextmenu', (event) => event.preventDefault());  // all buttons are the game's

// The game listens to the whole window, and leaves the browser no key: it gets those alone that are for it.
for (const type of ['keydown', 'keyup']) document.body.addEventListener(type, (event) => {
  if (!playing || document.querySelector('dialog[open]')) event.stopPropagation();
});

// On-screen keyboards cover the page; the panel moves up.
visualViewport?.addEventListener('resize', () => {
  $('start').style.height = `${visualViewport.height * visualViewport.scale}px`;
});

// The slime on the panel is the sign of the browser's tab as well.
const slime = getComputedStyle(document.documentElement).getPropertyValue('--slime-art');
$('icon').href = slime.slice(slime.indexOf('data:'), slime.lastIndexOf(')'));

hangPictures($('gallery'));
offerDocuments($('documents'), $('document'));
if (hopeless) stop(hopeless);
else load();
openSession().then(greet, (error) => {
  show('sign-in');
  say(error.message, true);
});
