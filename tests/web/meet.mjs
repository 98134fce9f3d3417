// Two people meet in one world: one plays the native game, one in a browser. Who comes second appears to the right of
// the first, and walks past to the left. Each has to appear beside the other, in both pictures, and to be gone without
// the other. What the one in the browser says reaches the other.
//     node tests/web/meet.mjs BUILD FOLDER     leaves the pictures in the folder, for people to look at
import {spawn} from 'node:child_process';
import {copyFileSync, existsSync, mkdirSync, rmSync, writeFileSync} from 'node:fs';
import {join} from 'node:path';
import {Browser} from './browser.mjs';
import {World} from './world.mjs';

const [build, folder] = process.argv.slice(2);
const toTheLeft = [280, 440, 200, 150], toTheRight = [800, 440, 200, 150];  // of oneself: x, y, width, height
const somebody = 0.12;  // the share of such a place that a figure changes; petals and grass change far less

// A guest in the native game, who walks round the other to the left, waits to be greeted, and then takes pictures until
// told to go.
function walker(world, picture) {
  const script = join(world.state, 'walk.txt');
  writeFileSync(script, [
    'click "Continue"', 'wait for "New? Your email is enough."', 'click "Explore as guest"',
    'wait for line "ENTRY_CHARACTER_READY" within 60',
    ...[['S', 0.7], ['A', 2], ['W', 0.7]].flatMap(([key, time]) => [`press ${key}`, `wait ${time}`, `release ${key}`]),
    'wait for "hello" within 90',
    ...Array(300).fill(`wait 0.5\npicture ${picture}`)].join('\n'));
  return spawn(`${build}/game/brackenfold`, [
    '--url', world.url, '--trust', world.trust, '--user', join(world.state, 'player'), '--script', script,
    '--headless', '--pictures', folder], {stdio: ['ignore', 'ignore', 'inherit']});
}

async function until(what, test) {
  for (const start = Date.now(); !(await test());) {
    if (Date.now() - start > 90_000) throw new Error(`waited in vain until ${what}`);
    await new Promise((next) => setTimeout(next, 200));
  }
}

async function meet(world, browser) {
  const file = (name) => join(folder, name);
  await browser.visit(world.page);
  await browser.until(`document.getElementById('guest').offsetParent !== null`, 'guests may enter');
  await browser.ask(`document.getElementById('guest').click()`);
  await browser.line('ENTRY_CHARACTER_READY');
  await browser.picture(file('browser-alone.png'));

  const game = walker(world, 'now.png');
  try {
    await until('the browser shows the walker', async () => {
      await browser.picture(file('browser.png'));
      return await browser.changed(file('browser-alone.png'), file('browser.png'), toTheLeft) > somebody;
    });
    for (const key of ['Enter', ...'hello', 'Enter']) await browser.tap(key);
    await until('the native game has heard the greeting', () => existsSync(file('now.png')));
    copyFileSync(file('now.png'), file('window.png'));
    await browser.visit('about:blank');
    await until('the native game shows that the other has gone', async () =>
      await browser.changed(file('window.png'), file('now.png'), toTheRight) > somebody);
  } finally {
    game.kill();
  }
}

rmSync(folder, {recursive: true, force: true});
mkdirSync(folder, {recursive: true});
const world = await World.start(build, 'build/web/page', {companions: {companions: []}});
const browser = await Browser.open();
let failed = 0;
await meet(world, browser).catch((error) => {
  failed = 1;
  console.error(`They didn't meet: ${error.message}`);
});
await browser.close();
await world.stop();
if (!failed) console.log(`They have met: ${folder} shows it.`);
process.exit(failed);
