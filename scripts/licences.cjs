const { existsSync, readFileSync, readdirSync } = require('node:fs');
const { dirname, join, sep } = require('node:path');

const NOTICES = /^(licen[cs]e|copying|notice)/i;

/** The folder of the package that a module belongs to, the innermost one. */
function packageOf(path) {
  const [name, scoped] = path.slice(path.lastIndexOf(`node_modules${sep}`) + 13).split(sep);
  const root = path.slice(0, path.lastIndexOf(`node_modules${sep}`) + 13);
  return root + (name.startsWith('@') ? join(name, scoped) : name);
}

/** Some packages of a family have their notice in the family's folder, others only name the licence. */
function noticeOf(folder) {
  const {
    license,
    author,
    homepage = '',
  } = JSON.parse(readFileSync(join(folder, 'package.json'), 'utf8'));
  const files = readdirSync(folder, { withFileTypes: true })
    .filter((entry) => entry.isFile() && NOTICES.test(entry.name))
    .map(({ name }) => readFileSync(join(folder, name), 'utf8'));
  if (files.length) return files.join('\n');
  return [license, author?.name ?? author, homepage].filter(Boolean).join('\n');
}

/** What the packages behind these modules ask to be handed on with copies, each text once. */
function licencesOf(paths) {
  const folders = new Set(
    paths.filter((path) => path.includes(`node_modules${sep}`)).map(packageOf),
  );
  // Its outlines are in the icon font.
  folders.add(dirname(require.resolve('lucide-static/package.json')));
  const packages = new Map();
  for (const folder of [...folders].filter((one) => existsSync(join(one, 'package.json'))).sort()) {
    const { name, version } = JSON.parse(readFileSync(join(folder, 'package.json'), 'utf8'));
    // Lines that were broken for a terminal run on here.
    const notice = noticeOf(folder)
      .replace(/\r/g, '')
      .replace(/^(.{45,})\n(?=[^\s*-])/gm, '$1 ')
      .trim();
    // A package can lie there more than once.
    packages.set(notice, new Set(packages.get(notice)).add(`${name} ${version}`));
  }
  return [...packages].map(([notice, names]) => `${[...names].join(', ')}\n\n${notice}`);
}

/** Writes them into the module that shows them, once it is known what an application is made of. */
exports.withLicences = (serialize) => (entry, before, graph, options) => {
  const paths = [...graph.dependencies.keys()];
  const shown = paths.find((path) => path.endsWith(join('about', 'licences.json')));
  for (const { data } of shown ? graph.dependencies.get(shown).output : []) {
    const texts = JSON.stringify(licencesOf(paths));
    data.code = data.code.replace(/\[\s*["']written by the build["']\s*\]/, () => texts);
  }
  return serialize(entry, before, graph, options);
};
