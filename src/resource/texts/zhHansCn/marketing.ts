export default {
  app: '应用',
};
