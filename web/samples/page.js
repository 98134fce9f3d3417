import createSamples from './samples.js';

const models = await fetch('models.pack');
await createSamples({
  canvas: document.getElementById('game'), gamePackage: new Uint8Array(await models.arrayBuffer()),
  print: console.log, printErr: console.error,
});
