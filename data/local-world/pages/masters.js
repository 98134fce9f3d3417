// What the pages of game masters share: requests, and signing in.
export const $ = (id) => document.getElementById(id);

// A reply's object, or an Error whose message is for the reader.
export async function api(path, body = {}, method = 'POST') {
  const patience = new AbortController();
  setTimeout(() => patience.abort(), 45000);
  let reply;
  try {
    const raw = body instanceof Blob;
    reply = await fetch(path, {
      method, cache: 'no-store', redirect: 'error', signal: patience.signal,
      headers: {'Content-Type': raw ? 'application/octet-stream' : 'application/json'},
      body: method === 'GET' ? undefined : raw ? body : JSON.stringify(body),
    });
  } catch (error) {
    throw new Error('Connection unavailable');
  }
  const answer = await reply.json().catch(() => null);
  if (!reply.ok || !answer) throw new Error(answer?.error || 'Service unavailable');
  return answer;
}

export function say(text, bad = false) {
  $('notice').textContent = text;
  $('notice').classList.toggle('bad', bad);
}

const signIn = `<form id="sign-in" hidden>
  <label>Email<input id="email" type="email" autocomplete="username" required></label>
  <label>Password<input id="password" type="password" autocomplete="current-password" required></label>
  <button>Sign in</button>
</form>`;

// Shows the tool to game masters, and everybody else a way to sign in as one. The server checks each call by itself.
export async function open(start) {
  $('tool').insertAdjacentHTML('beforebegin', signIn);
  const greet = (account) => {
    const master = account.role === 'game_master';
    $('sign-in').hidden = master;
    $('tool').hidden = !master;
    say(master ? '' : 'Only game masters can do this. Sign in as one.');
    if (master) start();
  };
  $('sign-in').addEventListener('submit', async (event) => {
    event.preventDefault();
    say('Signing in…');
    try {
      await api('/api/sign-in', {email: $('email').value.trim(), password: $('password').value});
      $('password').value = '';
      greet(await api('/api/account'));
    } catch (error) {
      say(error.message, true);
    }
  });
  try {
    greet(await api('/api/session'));
  } catch (error) {
    say(error.message, true);
  }
}
