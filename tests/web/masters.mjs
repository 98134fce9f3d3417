// Plays the pages of game masters in a real browser: brings a song that the radio then plays next.
//     node tests/web/masters.mjs BUILD [FOLDER FOR PICTURES]
import {execFileSync} from 'node:child_process';
import {resolve} from 'node:path';
import {Browser} from './browser.mjs';
import {World} from './world.mjs';

const [build, pictures] = process.argv.slice(2);
const world = await World.start(build, 'build/web/page', {}, ['--master']);
const browser = await Browser.open();
const picture = async (name) => pictures && browser.picture(`${pictures}/${name}.png`);
const says = (text) => browser.until(`document.body.innerText.includes(${JSON.stringify(text)})`, text);

// Once the next song is on its way, the radio takes no wishes until it is heard.
async function insist(act, wish) {
  for (let tries = 0; !(await browser.ask(wish)); ++tries) {
    if (tries === 60) throw new Error(`waited in vain until ${wish}`);
    await browser.ask(act);
    await new Promise((next) => setTimeout(next, 1000));
  }
}

async function play() {
  await browser.visit(`${world.url}/playlists/`);
  await says('Up to 100 MiB and 30 minutes each.');
  const {root} = await browser.send('DOM.getDocument');
  const {nodeId} = await browser.send('DOM.querySelector', {nodeId: root.nodeId, selector: '#files'});
  const song = `${build}/sluice.m4a`;
  execFileSync('ffmpeg', ['-v', 'error', '-y', '-i', `${build}/baked/audio/music/dungeon.ogg`, song]);
  const files = [song, 'README.md'].map((file) => resolve(file));
  await browser.send('DOM.setFileInputFiles', {nodeId, files});
  await says("Done. It's in the song library.");
  await says("We can't play this file. Save it as MP3 and try again.");
  await picture('playlists');

  await browser.visit(`${world.url}/dj/`);
  await browser.until(`document.querySelectorAll('.heard').length > 0`, 'a deck is heard');
  await insist(`{
    const song = document.getElementById('song');
    song.value = [...song.options].find((each) => each.text === 'sluice').value;
    song.dispatchEvent(new Event('change'));
  }`, `[...document.querySelectorAll('.title')].some((title) => title.innerText === 'sluice')`);
  await insist(`document.getElementById('fade').click()`,
               `[...document.querySelectorAll('.deck p')].some((time) => /begins in 0:0[1-9]/.test(time.innerText))`);
  await picture('dj');
  await browser.ask(`document.getElementById('on-air').click()`);
  await says('Off air');
}

try {
  await play();
  if (browser.problems.length) throw new Error(browser.problems.join('\n'));
  console.log('The pages of game masters work.');
} catch (error) {
  console.error(error.message);
  console.error(await browser.ask('document.body.innerText').catch(() => ''));
  process.exitCode = 1;
} finally {
  await browser.close();
  await world.stop();
}
