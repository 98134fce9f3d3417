// The pictures behind the start screen, one drawn by lot: each is held for 12 seconds, then the next fades in over 3.
// Small things move in them; gallery/*-loops.json says where, and how many frames each has.
const scenes = ['breakfast', 'classroom', 'carnival', 'duo-dungeon', 'party-dungeon'];
const beat = 180, eyesOpen = 2400;  // milliseconds

async function load(file) {
  const picture = new Image();
  picture.src = `gallery/${file}.png`;
  await picture.decode();
  return picture;
}

// The frames of a loop stand side by side, those of the next below; two frames are a blink. Nobody breathes in step.
async function enliven(canvas, name) {
  const [sheet, {loops}] = await Promise.all(
    [load(`${name}-loops`), fetch(`gallery/${name}-loops.json`).then(answer => answer.json())]);
  const ink = canvas.getContext('2d');
  const timer = setInterval(() => {
    if (!canvas.isConnected) return clearInterval(timer);
    let row = 0;
    loops.forEach(({place: [x, y, width, height], frames}, i) => {
      const rest = frames > 2 ? beat : eyesOpen + 700 * (i % 3);
      const since = (performance.now() + beat * i) % (rest + beat * (frames - 1)) - rest;
      const frame = since < 0 ? 0 : 1 + Math.floor(since / beat);
      ink.drawImage(sheet, frame * width, row, width, height, x, y, width, height);
      row += height;
    });
  }, beat / 2);
}

export function hangPictures(wall) {
  let scene = Math.floor(Math.random() * scenes.length);
  const hang = async () => {
    const name = scenes[scene], canvas = document.createElement('canvas');
    scene = (scene + 1) % scenes.length;
    const picture = await load(name).catch(() => null);
    if (!picture) return;
    canvas.width = picture.width;
    canvas.height = picture.height;
    canvas.getContext('2d').drawImage(picture, 0, 0);
    wall.append(canvas);
    if (!matchMedia('(prefers-reduced-motion: reduce)').matches) enliven(canvas, name).catch(() => {});
    canvas.addEventListener('animationend', () => {
      while (wall.firstChild !== canvas) wall.firstChild.remove();
    });
  };
  hang();
  // Not while one plays, nor in a hidden page: there no picture fades in, so that none would ever go.
  setInterval(() => !document.hidden && getComputedStyle(wall).visibility === 'visible' && hang(), 15000);
}
