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

  take({kind, clip, bytes, about}) {
    const {mixer} = this;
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
    if (++this.rounds % roundsBetweenReports === 0) {
      const report = mixer.report(), size = mixer.heard_size(), heard = mixer.heard();
      this.port.postMessage({
        report: new Uint8Array(mixer.memory.buffer.slice(report, report + mixer.report_size())),
        heard: new Uint8Array(mixer.memory.buffer.slice(heard, heard + 4 * size)),
      });
    }
    return true;
  }
}

registerProcessor('mixer', MixerProcessor);
