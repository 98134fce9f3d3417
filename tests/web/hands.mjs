// A guest in a browser, whose hands somebody else leads: one step a line on the standard input, until it ends.
//     node tests/web/hands.mjs URL
//     press w KeyW | release w KeyW | click 640 360 | type Hello there | picture now.png
import {createInterface} from 'node:readline';
import {Browser} from './browser.mjs';

const browser = await Browser.open();
const steps = {
  press: (key, code) => browser.press(key, code),
  release: (key, code) => browser.release(key, code),
  click: (x, y) => browser.click(Number(x), Number(y)),
  type: (...words) => browser.type(words.join(' ')),
  picture: (file) => browser.picture(file),
};

try {
  await browser.visit(process.argv[2]);
  await browser.until(`document.getElementById('guest').offsetParent !== null`, 'guests may enter');
  await browser.ask(`document.getElementById('guest').click()`);
  await browser.line('ENTRY_CHARACTER_READY');
  for await (const line of createInterface(process.stdin)) {
    const [step, ...words] = line.split(' ');
    await steps[step](...words);
    if (browser.problems.length) throw new Error(browser.problems.join('\n'));
  }
} catch (error) {
  console.error(`The browser failed: ${error.message}`);
  process.exitCode = 1;
}
await browser.close();
