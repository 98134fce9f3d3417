// Opens the samples in a real browser, and looks whether all that has three dimensions is drawn and moves.
//     node tests/web/samples.mjs BUILD [FOLDER FOR PICTURES]
import {mkdtempSync, rmSync} from 'node:fs';
import {tmpdir} from 'node:os';
import {join} from 'node:path';
import {Browser} from './browser.mjs';
import {World} from './world.mjs';

const [build, pictures] = process.argv.slice(2);
const folder = pictures ?? mkdtempSync(join(tmpdir(), 'brackenfold-samples-'));
const world = await World.start(build, 'build/web/page');
const browser = await Browser.open();
const stage = [60, 120, 1160, 520];  // below the row of buttons: x, y, width, height

async function open(page) {
  await browser.visit('about:blank');
  await browser.visit(`${world.url}/samples/#${page}`);
  await browser.line('SAMPLES_READY');
}

// Takes pictures until one differs from another, by so much of the stage.
async function differs(picture, from, share, what) {
  for (const start = Date.now(); ; await new Promise((next) => setTimeout(next, 200))) {
    await browser.picture(picture);
    if (await browser.changed(from, picture, stage) > share) return;
    if (Date.now() - start > 30_000) throw new Error(what);
  }
}

try {
  const flat = join(folder, 'Buttons.png');
  await open('Buttons');
  await browser.picture(flat);
  for (const page of ['Training', 'Coats', 'Looks']) {
    const [now, later] = ['', '-later'].map((when) => join(folder, `${page}${when}.png`));
    await open(page);
    await differs(now, flat, 0.5, `${page} shows nothing`);
    await differs(later, now, 0.002, `${page} stands still`);
  }
  if (browser.problems.length) throw new Error(browser.problems.join('\n'));
  console.log('The samples show figures and places in the browser too.');
} catch (error) {
  console.error(`The samples failed: ${error.message}`);
  process.exitCode = 1;
} finally {
  await browser.close();
  await world.stop();
  if (!pictures) rmSync(folder, {recursive: true, force: true});
}
