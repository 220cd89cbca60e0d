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

// Animations run in the page's own thread there, so nobody reads their code as text.
const webWorklets = [
  'react-native-worklets/plugin',
  { omitNativeOnlyData: true, substituteWebPlatformChecks: true },
];

module.exports = (api) => {
  const isWeb = api.caller((caller) => caller?.platform === 'web');
  return {
    presets: [['babel-preset-expo', { worklets: isWeb ? false : undefined }]],
    plugins: isWeb ? [webWorklets] : [],
    overrides: [{ exclude: (file) => /node_modules/.test(file), plugins: [keepFields] }],
  };
};
