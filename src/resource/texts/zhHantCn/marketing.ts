export default {
  app: '應用',
};
