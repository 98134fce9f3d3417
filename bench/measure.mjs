// Runs the measuring programs one after the other and tells what they found in one table: see bench/measure.
import {execFileSync, spawn} from 'node:child_process';
import {readFileSync, statSync, writeFileSync} from 'node:fs';
import {availableParallelism} from 'node:os';
import {join} from 'node:path';
import {Browser} from '../tests/web/browser.mjs';
import {World} from '../tests/web/world.mjs';

const [build, minutes] = [process.argv[2], Number(process.argv[3])];
const page = 'build/web/page';
const rows = [];
const tell = (what, usual, worst = '') => rows.push([what, usual, worst]);
const run = (program, ...options) =>
  execFileSync(`${build}/bench/${program}`, options, {encoding: 'utf8', stdio: ['ignore', 'pipe', 'inherit']});
const numbers = (text, line) => text.split('\n').find((each) => each.startsWith(line)).slice(line.length).match(/[\d.]+/g);

// The native game without a window, as a guest who has entered, and then plays on.
function play(world, steps) {
  const script = join(world.state, 'measure.txt');
  writeFileSync(script, ['click "Continue"', 'wait for "New? Your email is enough."', 'click "Explore as guest"',
                         'wait for line "ENTRY_CHARACTER_READY" within 60', ...steps].join('\n'));
  const started = performance.now();
  const game = spawn(`${build}/game/brackenfold`, [
    '--url', world.url, '--trust', world.trust, '--user', join(world.state, 'player'), '--package', `${build}/baked`,
    '--package', 'data', '--script', script, '--headless'], {stdio: ['ignore', 'pipe', 'inherit']});
  const moments = {};
  game.stdout.on('data', (lines) => {
    for (const line of String(lines).split('\n')) moments[line.split(' ')[0]] ??= performance.now() - started;
  });
  return {id: game.pid, moments, over: new Promise((done) => game.on('exit', done))};
}
const megabytes = (id) => Math.round(readFileSync(`/proc/${id}/status`, 'utf8').match(/VmRSS:\s+(\d+)/)[1] / 1000);

// As players start it: the world loads in slices behind the first picture, and by the script's clock at once.
async function firstPicture(world) {
  const started = performance.now();
  const game = spawn(`${build}/game/brackenfold`, [
    '--url', world.url, '--user', join(world.state, 'first'), '--package', `${build}/baked`, '--package', 'data'],
    {stdio: ['ignore', 'pipe', 'inherit'], env: {...process.env, SDL_VIDEODRIVER: 'offscreen', SDL_AUDIODRIVER: 'dummy'}});
  await new Promise((line) => game.stdout.once('data', line));
  const time = performance.now() - started;
  game.kill();
  return time;
}

async function starting() {
  const world = await World.start(build, page);
  const first = await firstPicture(world);
  const {moments, over} = play(world, []);
  await over;
  await world.stop();
  const between = (from, to) => `${Math.round(moments[to] - moments[from])} ms`;
  tell('From the start to the first picture', `${Math.round(first)} ms`);
  tell('From "Explore as guest" to the meadow', between('STARTING_AREA_ENTRY_REQUEST', 'ENTRY_CHARACTER_READY'));
}

function places() {
  for (const [name, place, people, slimes] of [
    ['A fight on the meadow, 40 people and 60 slimes', 'meadow', 40, 60], ['The King Slime and 20 people', 'king', 20, 0],
    ['The tower\'s lobby, 40 people', 'tower', 40, 0], ['The club, 40 people and its robots', 'club', 40, 0]]) {
    const found = run('crowded_fight/crowded_fight', 20, people, slimes, place);
    const [quiet, news] = [numbers(found, 'a frame'), numbers(found, 'one with news')];
    tell(`${name}: a frame on the game's thread`, `${quiet[0]} ms`, `${news[1]} ms`);
  }
  const race = run('racing_bench', '--benchmark_filter=BM_Frame', '--benchmark_format=json');
  tell('A race of eight: a frame, drawn by the software renderer', `${JSON.parse(race).benchmarks[0].real_time.toFixed(1)} ms`);
}

async function browser() {
  const world = await World.start(build, page);
  const browser = await Browser.open();
  const started = performance.now();
  const seconds = () => `${((performance.now() - started) / 1000).toFixed(1)} s`;
  await browser.visit(world.url);
  await browser.until(`document.getElementById('guest').offsetParent !== null`, 'guests may enter');
  tell('In a browser, until one can sign in', seconds());
  await browser.ask(`document.getElementById('guest').click()`);
  await browser.line('ENTRY_CHARACTER_READY');
  tell('In a browser, until one stands on the meadow', seconds());
  await new Promise((next) => setTimeout(next, 60_000));
  const loaded = await browser.ask(
    `performance.getEntriesByType('resource').reduce((sum, file) => sum + file.transferSize, 0)`);
  await tellTab(browser, 'on the meadow');
  await browser.close();
  await world.stop();
  const needed = ['game.wasm', 'game.pack'].reduce((sum, file) => sum + statSync(`${page}/${file}.br`).size, 0);
  tell('What it has to load for that', `${(needed / 1e6).toFixed(1)} MB`);
  tell('What it has loaded a minute later', `${(loaded / 1e6).toFixed(1)} MB`);
}

async function tellTab(browser, where) {
  const own = (id) => Math.round(readFileSync(`/proc/${id}/status`, 'utf8').match(/RssAnon:\s+(\d+)/)[1] / 1000);
  const [page, graphics] = (await browser.processes()).map(own);
  tell(`What the browser holds for its page ${where}, and for its graphics`, `${page} MB`, `${graphics} MB`);
}

// From the King to the sluice, whose way in lies beside his clearing here.
async function bosses() {
  const {king} = JSON.parse(readFileSync('data/local-world/fights.json'));
  const world = await World.start(build, page, {newcomers: {place: [-19978, 0, -21.5]},
                                                fights: {king: {...king, clearings: [[33, -12]]}}});
  const browser = await Browser.open();
  const settles = () => new Promise((next) => setTimeout(next, 10_000));
  await browser.visit(world.url);
  await browser.until(`document.getElementById('guest').offsetParent !== null`, 'guests may enter');
  await browser.ask(`document.getElementById('guest').click()`);
  await browser.line('ENTRY_CHARACTER_READY');
  await settles();
  await tellTab(browser, 'beside the King');
  await browser.tap('e');
  await new Promise((next) => setTimeout(next, 1000));
  await browser.tap('Enter');
  await settles();
  await tellTab(browser, 'in the sluice');
  await browser.close();
  await world.stop();
}

async function longTimes() {
  const world = await World.start(build, page);
  const round = ['W', 'D', 'S', 'A'].flatMap((key) => [`press ${key}`, 'wait 2', 'tap E', 'wait 0.5', `release ${key}`]);
  const game = play(world, Array(minutes * 6).fill([...round, 'tap I', 'wait 0.5', 'tap I']).flat());
  await new Promise((next) => setTimeout(next, minutes * 10_000));
  const settled = megabytes(game.id);
  crowd('200 players who fight 300 slimes', 200, minutes * 45, 300);
  tell(`The game's memory, early and after ${minutes} minutes`, `${settled} MB`, `${megabytes(game.id)} MB`);
  await game.over;
  await world.stop();
  crowd('400 players who walk', 400, minutes * 15, 0);
  badLines(200, minutes * 10);
}

function badLines(players, seconds) {
  const found = run('honest_players/honest_players', players, seconds);
  tell(`${players} players for ${Math.round(seconds / 60)} minutes, 150 ms away, with lost packets: moved against their will`,
       numbers(found, 'moved against their will:')[0]);
  tell('The same: refused what was in order as far as their game knew', numbers(found, 'refused:')[0]);
  tell('The same: lines lost', numbers(found, 'lines lost:')[0]);
}

function crowd(who, players, seconds, slimes) {
  const found = run('world_load/world_load', players, seconds, slimes);
  const [beat, answer] = [numbers(found, 'processor time of a beat'), numbers(found, 'answer to a call')];
  const [before, , after] = numbers(found, 'memory:');
  tell(`The local world, ${who}: a beat`, `${beat[0]} ms`, `${beat[1]} ms`);
  tell('The same: an answer', `${answer[0]} ms`, `${answer[1]} ms`);
  tell(`The same: memory, early and after ${Math.round(seconds / 60)} minutes`, `${before} MB`, `${after} MB`);
  tell('The same: players lost', numbers(found, 'players lost:')[0]);
}

function beats() {
  const found = JSON.parse(run('local_world_bench', '--benchmark_filter=/(1000|2000)/', '--benchmark_format=json'));
  for (const [i, players] of ['1,000', '2,000'].entries())
    tell(`The local world, ${players} players on the meadow: a beat, without the network`, `${found.benchmarks[i].cpu_time.toFixed(1)} ms`);
}

await starting();
places();
beats();
await browser();
await bosses();
await longTimes();
console.log(`# Measurements

By \`bench/measure\`, on ${availableParallelism()} cores and a software renderer.

| | usual, or early | 99 % stay below, or late |
|---|---|---|
${rows.map((row) => `| ${row.join(' | ')} |`).join('\n')}`);
