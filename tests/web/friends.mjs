// A friend joins by the link, with a phone's screen and touches. Without it there is nothing.
//     node tests/web/friends.mjs BUILD [PICTURE]
import {Browser} from './browser.mjs';
import {World} from './world.mjs';

const [build, picture] = process.argv.slice(2);
const world = await World.start(build, 'build/web/page', {}, ['--friends', '127.0.0.1']);
const link = `https://${await world.told('    https://')}`, {origin} = new URL(link);
const phone = await Browser.open({width: 412, height: 830, scale: 2, touch: true});

try {
  await phone.visit(origin);
  await phone.until(`document.body.innerText.trim() === 'Ask for the link'`);
  await phone.visit(link);
  await phone.until(`document.getElementById('guest').offsetParent !== null`, 'guests may enter');
  if (await phone.ask('location.href') !== `${origin}/`) throw new Error('The address still shows the word.');
  const {x, y, width, height} = await phone.ask(`document.getElementById('guest').getBoundingClientRect().toJSON()`);
  await phone.touch(x + width / 2, y + height / 2);
  await phone.line('ENTRY_CHARACTER_READY');
  if (picture) await phone.picture(picture);
  console.log('Friends can join.');
} catch (error) {
  console.error(error.message);
  process.exitCode = 1;
} finally {
  await phone.close();
  await world.stop();
}
