// Songs for the world's library, one after the other: sent in pieces, then followed until everybody can hear them.
import {$, api, open} from './masters.js';

const largest = 100 * 1024 * 1024;
const pause = (seconds) => new Promise((done) => setTimeout(done, 1000 * seconds));
let waiting = Promise.resolve();

function addRow(name) {
  const row = $('songs').appendChild(document.createElement('li'));
  const [title, state] = [0, 1].map(() => row.appendChild(document.createElement('span')));
  title.textContent = name;
  return (text, bad = false) => {
    state.textContent = text;
    state.className = bad ? 'bad' : 'quiet';
  };
}

async function send(file, say) {
  if (file.size > largest) throw new Error('Too big. Save it as MP3 or Ogg, under 100 MiB.');
  const {id, chunkSize} = await api('/api/playlists/upload/start', {name: file.name, size: file.size});
  const path = encodeURIComponent(id);
  for (let number = 0; number * chunkSize < file.size; ++number) {
    say(`Sending… ${Math.round(100 * number * chunkSize / file.size)}%`);
    await api(`/api/playlists/upload/chunk/${path}/${number}`, file.slice(number * chunkSize, (number + 1) * chunkSize));
  }
  await api(`/api/playlists/upload/finish/${path}`);
  say('Getting it ready…');
  for (;;) {
    const {jobs} = await api('/api/playlists/upload/jobs');
    const job = jobs.find((each) => each.metadata.id === id);
    if (!job || job.status === 'failed') throw new Error(job?.error || 'Part of the song got lost. Upload it again.');
    if (job.status === 'ready') return;
    await pause(1);
  }
}

open(() => {
  $('files').addEventListener('change', () => {
    for (const file of $('files').files) {
      const say = addRow(file.name);
      say('Waiting…');
      waiting = waiting.then(() => send(file, say))
        .then(() => say("Done. It's in the song library."), (error) => say(error.message, true));
    }
    $('files').value = '';
  });
});
