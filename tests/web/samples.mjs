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

async function look(page, before) {
  await browser.visit('about:blank');
  await browser.visit(`${world.url}/samples/#${page}`);
  await browser.line('SAMPLES_READY');
  const [now, later] = ['', '-later'].map((when) => join(folder, `${page}${when}.png`));
  await browser.until('new Promise((drawn) => setTimeout(drawn, 500, true))');
  await browser.picture(now);
  if (!before) return now;
  await browser.until('new Promise((drawn) => setTimeout(drawn, 500, true))');
  await browser.picture(later);
  if (await browser.changed(before, now, stage) < 0.5) throw new Error(`${page} shows nothing`);
  if (await browser.changed(now, later, stage) < 0.002) throw new Error(`${page} stands still`);
}

try {
  const flat = await look('Buttons');
  for (const page of ['Training', 'Coats', 'Looks']) await look(page, flat);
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
