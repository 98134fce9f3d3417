// The page around the game: fetches it, signs the player in meanwhile, and asks it to enter the world.
// The game talks back through BrackenfoldBoot.

const $ = (id) => document.getElementById(id);
const panels = ['sign-in', 'verify', 'signed-in'];

let ready = false;     // the game waits for a player
let entering = false;  // the player waits for the game
let nonce = '';        // of a registration that waits for its code

function show(panel) {
  for (const id of panels) $(id).hidden = id !== panel;
}

function say(text, bad = false) {
  $('notice').textContent = text;
  $('notice').classList.toggle('bad', bad);
}

function progress(percent) {
  $('progress').hidden = percent === null;
  $('progress').setAttribute('aria-valuenow', Math.round(percent || 0));
  $('progress').firstElementChild.style.width = `${percent || 0}%`;
}

function busy(on) {
  for (const button of document.querySelectorAll('#panel button')) button.disabled = on;
}

// A reply's object, or an Error whose message is for the player.
async function api(path, body) {
  let reply;
  try {
    reply = await fetch(path, {
      method: 'POST', credentials: 'same-origin', cache: 'no-store', redirect: 'error',
      headers: {'Content-Type': 'application/json'}, body: JSON.stringify(body || {}), signal: AbortSignal.timeout(15000),
    });
  } catch (error) {
    throw new Error('Connection unavailable');
  }
  const answer = await reply.json().catch(() => null);
  if (!reply.ok) throw new Error((answer && answer.error) || 'The world is not available. Please try again.');
  return answer;
}

// Runs one step of signing in at a time, and shows what went wrong.
async function attempt(text, step) {
  busy(true);
  say(text);
  try {
    await step();
  } catch (error) {
    say(error.message, true);
  } finally {
    busy(false);
  }
}

function greet(account) {
  const known = account.registered;
  $('greeting').textContent = known ? 'Welcome back' : 'Welcome';
  show(known ? 'signed-in' : 'sign-in');
  say(known ? '' : 'Sign in, or look around as a guest.');
}

function enter() {
  entering = true;
  busy(true);
  progress(5);
  say(ready ? 'Opening the gate…' : 'Almost there: the world is still loading…');
  if (ready) BrackenfoldBoot.requestEntry = true;
}

window.BrackenfoldBoot = {
  requestEntry: false,
  setReady() {
    ready = true;
    if (entering) enter();
    else progress(null);
  },
  stage(percent, text) {
    progress(percent);
    say(text);
  },
  gameReady() {
    entering = false;
    busy(false);
    $('start').classList.add('gone');
    $('game').focus();
  },
  fail(text) {
    entering = false;
    busy(false);
    progress(null);
    $('start').classList.remove('gone');
    say(text, true);
  },
};

$('sign-in').addEventListener('submit', (event) => {
  event.preventDefault();
  attempt('Checking your sign-in…', async () => {
    const body = {email: $('email').value, password: $('password').value};
    $('password').value = '';
    const answer = await api('/api/email/entry', body);
    if (answer && answer.stage === 'signed_in') return enter();
    if (!answer || answer.stage !== 'verify_email' || typeof answer.nonce !== 'string') throw new Error('Invalid sign-in response.');
    nonce = answer.nonce;
    show('verify');
    say('Check your email. Enter the code and choose a password.');
    $('code').focus();
  });
});

$('verify').addEventListener('submit', (event) => {
  event.preventDefault();
  attempt('Verifying your email…', async () => {
    const body = {nonce, code: $('code').value, password: $('new-password').value};
    $('code').value = $('new-password').value = '';
    await api('/api/register/email/finish', body);
    enter();
  });
});

$('back').addEventListener('click', () => {
  nonce = '';
  show('sign-in');
  say('');
});
$('guest').addEventListener('click', enter);
$('enter').addEventListener('click', enter);
$('sign-out').addEventListener('click', () => attempt('Signing out…', async () => {
  await api('/api/sign-out');
  greet(await api('/api/session'));
}));

// Fetches a file and tells how many bytes have come.
async function load(path, came) {
  const reply = await fetch(path);
  if (!reply.ok) throw new Error(path);
  const parts = [];
  const reader = reply.body.getReader();
  for (let part; !(part = await reader.read()).done;) {
    parts.push(part.value);
    came(part.value.length);
  }
  return new Uint8Array(await new Blob(parts).arrayBuffer());
}

async function start() {
  const sizes = await (await fetch('sizes.json')).json();
  const whole = Object.values(sizes).reduce((sum, size) => sum + size, 0);
  let come = 0;
  const came = (bytes) => {
    come += bytes;
    if (!entering) progress(Math.min(99, 100 * come / whole));
  };
  const [wasmBinary, gamePackage] = await Promise.all(Object.keys(sizes).map((path) => load(path, came)));
  const {default: createGame} = await import('./game.js');
  await createGame({canvas: $('game'), wasmBinary, gamePackage, print: console.log, printErr: console.error});
}

api('/api/session').then(greet, (error) => {
  show('sign-in');
  say(error.message, true);
});
start().catch((error) => {
  console.error(error);
  BrackenfoldBoot.fail('The game could not be loaded. Reload the page to try again.');
});
