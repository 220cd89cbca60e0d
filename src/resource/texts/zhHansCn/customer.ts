export default {
  cusAllNum: '客户数',
  person: '人',
  score: '积分',
  spareMoney: '余额',
};
