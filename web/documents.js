// The game's public documents: about it, your data, support. A quiet row of links below the panel opens them.
const add = (parent, kind, text = '') => {
  const element = document.createElement(kind);
  element.textContent = text;
  parent.append(element);
  return element;
};

function fill(dialog, {title, publisher, version, effectiveDate, sections, actions: offered}, actions, build) {
  dialog.querySelector('h2').textContent = title;
  const text = dialog.querySelector('div');
  text.replaceChildren();
  for (const {heading, body} of sections) {
    add(text, 'h3', heading);
    add(text, 'p', body);
  }
  const ways = add(text, 'p');
  for (const {label, url} of offered.map((id) => actions[id])) {
    Object.assign(add(ways, 'a', label), {href: url, target: '_blank', rel: 'noopener'});
    ways.append(' ');
  }
  add(text, 'small', `${publisher} · v${version} · Effective ${effectiveDate} · Build ${build}`);
}

// Without them the page works on.
export async function offerDocuments(row, dialog) {
  const reply = await fetch('documents.json').catch(() => null);
  if (!reply?.ok) return;
  const {build, links, documents, actions} = await reply.json();
  for (const {label, document: id} of links) {
    const link = add(row, 'button', label);
    link.type = 'button';
    link.addEventListener('click', () => {
      fill(dialog, documents[id], actions, build);
      dialog.showModal();
      dialog.querySelector('div').scrollTop = 0;
    });
  }
}
