// The mixer of the shared radio. What is changed here everybody hears, as soon as their games have asked again.
import {$, api, open, say} from './masters.js';

const knobs = {
  low: ['Low', -24, 12, 1], mid: ['Mid', -24, 12, 1], high: ['High', -24, 12, 1],
  filter: ['Filter', -1, 1, 0.05], echo: ['Echo', 0, 1, 0.05],
};
let radio = null;  // what the server told last
let ahead = 0;     // of its clock before ours, ms

function clock(seconds) {
  const whole = Math.max(0, Math.floor(seconds));
  return `${Math.floor(whole / 60)}:${String(whole % 60).padStart(2, '0')}`;
}

const titleOf = (id) => radio.tracks.find((track) => track.id === id)?.title || 'Unavailable song';

function take(answer) {
  radio = answer;
  ahead = answer.serverTime - Date.now();
  const {state} = answer;
  $('on-air').textContent = state.onAir ? 'On air' : 'Off air';
  $('on-air').setAttribute('aria-pressed', state.onAir);
  if (document.activeElement !== $('volume')) $('volume').value = state.master;
  state.decks.forEach((deck, side) => {
    for (const name of Object.keys(knobs)) {
      const knob = $(`${name}-${side}`);
      if (document.activeElement !== knob) knob.value = deck[name];
    }
  });
  if (state.decks.length && document.activeElement !== $('song'))
    $('song').value = state.decks[1 - state.crossfader].trackId;
}

async function mix(change) {
  try {
    take(await api('/api/dj/mix', change));
    say('');
  } catch (error) {
    say(error.message, true);
  }
}

function buildDecks() {
  [0, 1].forEach((side) => {
    const deck = $('decks').appendChild(document.createElement('section'));
    deck.className = 'deck';
    deck.innerHTML = `<h2>Deck ${'AB'[side]}</h2><div class="title"></div><p class="quiet"></p><div class="track"><span></span></div>`;
    for (const [name, [words, min, max, step]] of Object.entries(knobs)) {
      const label = deck.appendChild(document.createElement('label'));
      const knob = Object.assign(document.createElement('input'), {type: 'range', id: `${name}-${side}`, min, max, step});
      label.append(words, knob);
      knob.addEventListener('change', () => mix({action: 'tone', deck: side, [name]: Number(knob.value)}));
    }
  });
}

// Time goes on between two answers.
function show() {
  if (!radio) return;
  const now = Date.now() + ahead, {state} = radio;
  state.decks.forEach((deck, side) => {
    const box = $('decks').children[side], played = (now - deck.at) / 1000;
    const length = (radio.tracks.find((track) => track.id === deck.trackId)?.duration || 1) / deck.rate;
    box.classList.toggle('heard', state.onAir && played >= 0 && (side === state.crossfader || now >= state.transition.start));
    box.querySelector('.title').textContent = titleOf(deck.trackId);
    box.querySelector('p').textContent = played < 0 ? `begins in ${clock(-played)}` : `${clock(played)} of ${clock(length)}`;
    box.querySelector('.track span').style.width = `${100 * Math.min(1, Math.max(0, played / length))}%`;
  });
}

async function listen() {
  try {
    take(await api('/api/dj/state', null, 'GET'));
  } catch (error) {
    say(error.message, true);
  }
  setTimeout(listen, 2000);
}

open(async () => {
  buildDecks();
  const {tracks} = await api('/api/playlists', {action: 'read'});
  $('song').replaceChildren(...tracks.map((track) => new Option(track.title, track.id)));
  $('song').addEventListener('change', () => mix({action: 'next', trackId: $('song').value}));
  $('fade').addEventListener('click', () => mix({action: 'fade'}));
  $('on-air').addEventListener('click', () => mix({action: 'air', on: !radio.state.onAir}));
  $('volume').addEventListener('change', () => mix({action: 'master', volume: Number($('volume').value)}));
  setInterval(show, 250);
  listen();
});
