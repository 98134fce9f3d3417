// The pictures behind the start screen, one drawn by lot: each is held for 12 seconds, then the next fades in over 3.
const scenes = ['breakfast', 'classroom', 'carnival', 'duo-dungeon', 'party-dungeon'];

export function hangPictures(wall) {
  let scene = Math.floor(Math.random() * scenes.length);
  const hang = async () => {
    const picture = new Image();
    picture.src = `gallery/${scenes[scene]}.png`;
    scene = (scene + 1) % scenes.length;
    await picture.decode().catch(() => {});
    wall.append(picture);
    picture.addEventListener('animationend', () => {
      while (wall.firstChild !== picture) wall.firstChild.remove();
    });
  };
  hang();
  setInterval(() => getComputedStyle(wall).visibility === 'visible' && hang(), 15000);  // not while one plays
}
