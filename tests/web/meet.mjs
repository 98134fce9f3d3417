// Two people meet in one world: one plays in a browser, and one who comes later the native game. Who comes second appears
// to the right of the first. Each has to stand beside the other, in both pictures, and to be gone without the other. What
// the one in the browser says reaches the other.
//     node tests/web/meet.mjs BUILD FOLDER     leaves the pictures in the folder, for people to look at
import {spawn} from 'node:child_process';
import {existsSync, mkdirSync, rmSync, writeFileSync} from 'node:fs';
import {join} from 'node:path';
import {Browser} from './browser.mjs';
import {World} from './world.mjs';

const [build, folder] = process.argv.slice(2);
const toTheLeft = [510, 440, 60, 130], toTheRight = [720, 440, 60, 130];  // of oneself: x, y, width, height
const somebody = 0.4, nobody = 0.1;  // shares of such a place that a figure changes, and petals and grass at most

// A guest in the native game, who waits to be greeted, and then takes pictures until told to go.
function newcomer(world) {
  const script = join(world.state, 'come.txt');
  writeFileSync(script, [
    'click "Continue"', 'wait for "New? Your email is enough."', 'click "Explore as guest"',
    'wait for line "ENTRY_CHARACTER_READY" within 60', 'picture here.png',
    'wait for "hello" within 90', 'picture window.png',
    ...Array(300).fill('wait 0.5\npicture now.png')].join('\n'));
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
  const changed = (before, after, place) => browser.changed(file(before), file(after), place);
  await browser.visit(world.page);
  await browser.until(`document.getElementById('guest').offsetParent !== null`, 'guests may enter');
  await browser.ask(`document.getElementById('guest').click()`);
  await browser.line('ENTRY_CHARACTER_READY');
  await until('the browser shows the meadow', async () => {
    await browser.picture(file('browser-alone.png'));
    await browser.picture(file('browser.png'));
    return await changed('browser-alone.png', 'browser.png', toTheRight) < nobody;
  });

  const game = newcomer(world);
  try {
    await until('the native game is in the world', () => existsSync(file('here.png')));
    await until('the browser shows who has come', async () => {
      await browser.picture(file('browser.png'));
      return await changed('browser-alone.png', 'browser.png', toTheRight) > somebody;
    });
    for (const key of ['Enter', ...'hello', 'Enter']) await browser.tap(key);
    await until('the native game has heard the greeting', () => existsSync(file('now.png')));
    await browser.visit('about:blank');
    await until('the native game shows that the other has gone', async () =>
      await changed('window.png', 'now.png', toTheLeft) > somebody);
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
