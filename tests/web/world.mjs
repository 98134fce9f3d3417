// A local world of its own for a test, with a new state folder.
import {spawn} from 'node:child_process';
import {cpSync, mkdtempSync, readFileSync, rmSync, writeFileSync} from 'node:fs';
import {tmpdir} from 'node:os';
import {join} from 'node:path';
import {createInterface} from 'node:readline';

export class World {
  #lines = [];
  #news = () => {};

  // With the programs and the page that lie in these folders, and changes to documents of data/local-world/.
  static async start(build, page, changes = {}, options = []) {
    const world = new World();
    world.state = mkdtempSync(join(tmpdir(), 'brackenfold-world-'));
    const data = join(world.state, 'data');
    cpSync('data', data, {recursive: true});
    for (const [name, change] of Object.entries(changes)) {
      const file = join(data, 'local-world', `${name}.json`);
      writeFileSync(file, JSON.stringify({...JSON.parse(readFileSync(file)), ...change}));
    }
    world.process = spawn(`${build}/local_world/brackenfold_world`,
                          ['--state', world.state, '--data', `${build}/baked`, '--data', data, '--web', page, '--port', '0',
                           ...options],
                          {stdio: ['ignore', 'pipe', 'inherit']});
    world.gone = new Promise((done) => world.process.on('exit', done));
    createInterface(world.process.stdout).on('line', (line) => { world.#lines.push(line), world.#news(); });
    world.url = await world.told('is ready: ');
    world.page = world.url.replace('https', 'http');  // browsers at this machine need no certificate
    world.trust = join(world.state, 'ca.pem');
    return world;
  }

  // What follows these words in a line that it has printed, or will print.
  async told(words) {
    for (;;) {
      const line = this.#lines.findLast((each) => each.includes(words));
      if (line) return line.slice(line.indexOf(words) + words.length);
      await Promise.race([new Promise((heard) => { this.#news = heard; }),
                          this.gone.then(() => { throw new Error('the local world has ended'); })]);
    }
  }

  async stop() {
    this.process.kill();
    await this.gone;
    rmSync(this.state, {recursive: true, force: true});
  }
}
