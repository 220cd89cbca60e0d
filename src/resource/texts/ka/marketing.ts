export default {
  app: 'აპლიკაციები',
};
