export default {
  app: 'アプリ',
};
