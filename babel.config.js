// Babel drops class fields that are declared without a value. Stores make every field observable,
// and what doesn't exist can't be: it would change without a word to the screen.
function keepFields({ types }) {
  return {
    visitor: {
      Class({ node }) {
        for (const member of node.body.body) {
          if (member.type !== 'ClassProperty' || member.value) continue;
          if (member.declare || member.abstract) continue;
          member.value = types.unaryExpression('void', types.numericLiteral(0));
        }
      },
    },
  };
}

module.exports = (api) => {
  api.cache(true);
  return {
    presets: ['babel-preset-expo'],
    overrides: [{ exclude: (file) => /node_modules/.test(file), plugins: [keepFields] }],
  };
};
