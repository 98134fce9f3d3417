// Runs the mixer on the page's sound thread. browser.js sends what the game says, and hears how far the mixer is.
const roundsBetweenReports = 8;  // 21 ms

class MixerProcessor extends AudioWorkletProcessor {
  constructor({processorOptions: {program}}) {
    super();
    const nothing = () => 0;  // the mixer asks nothing of the system
    const imports = {};
    const module = new WebAssembly.Module(program);
    for (const {module: from, name} of WebAssembly.Module.imports(module)) (imports[from] ??= {})[name] = nothing;
    this.mixer = new WebAssembly.Instance(module, imports).exports;
    this.mixer._initialize();
    this.rounds = 0;
    this.port.onmessage = ({data}) => this.take(data);
  }

  take({kind, clip, bytes, about, told}) {
    const {mixer} = this;
    if (kind === 'read') return this.read = told;
    if (kind === 'forget') return mixer.forget_clip(clip);
    const at = mixer.room(bytes.length);
    new Uint8Array(mixer.memory.buffer).set(bytes, at);
    if (kind === 'clip') mixer.keep_clip(clip, at, bytes.length, ...about);
    else mixer.take(at);
    mixer.leave(at);
  }

  process(inputs, [[left, right]]) {
    const {mixer} = this;
    const frames = new Float32Array(mixer.memory.buffer, mixer.render(), 2 * left.length);
    for (let i = 0; i < left.length; ++i) {
      left[i] = frames[2 * i];
      right[i] = frames[2 * i + 1];
    }
    if (++this.rounds % roundsBetweenReports === 0) this.tell();
    return true;
  }

  // In what the page has read and sent back, where it has the right size: new memory would be megabytes a minute.
  tell() {
    const {mixer, read} = this;
    const copy = (spare, at, size) => {
      const bytes = spare?.length === size ? spare : new Uint8Array(size);
      bytes.set(new Uint8Array(mixer.memory.buffer, at, size));
      return bytes;
    };
    const report = copy(read?.report, mixer.report(), mixer.report_size());
    const size = 4 * mixer.heard_size();
    const heard = copy(read?.heard, mixer.heard(), size);
    this.read = null;
    this.port.postMessage({report, heard}, [report.buffer, heard.buffer]);
  }
}

registerProcessor('mixer', MixerProcessor);
