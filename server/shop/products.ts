/**
 * What the stand-in shops sell, by category and sub-category. The goods of the catalogues are made from these
 * products. Each product is drawn in `server/assets/goods/`: `KEY.webp`, and `KEY-2.webp` and `KEY-3.webp` in
 * another light; `scripts/pictures/goods/table.ts` says how.
 */
export interface Product {
  key: string
  name: string
  /** Yuan, roughly. */
  price: number
  /** What only its own titles say. */
  extra: string
}

const product = (key: string, name: string, price: number, extra = ''): Product => ({
  key,
  name,
  price,
  extra,
})

interface Category {
  name: string
  subcategories: { name: string; products: Product[] }[]
}

export const categories: Category[] = [
  {
    name: '女装',
    subcategories: [
      {
        name: '裙装',
        products: [
          product('summer-dress', '碎花连衣裙', 129),
          product('silk-kimono', '印花浴衣', 199),
          product('sari', '刺绣纱丽长裙', 239),
        ],
      },
      {
        name: '上衣',
        products: [product('chiffon-blouse', '雪纺衬衫', 89), product('winter-coat', '羊毛呢大衣', 359)],
      },
      {
        name: '泳衣',
        products: [product('swimsuit', '连体泳衣', 119), product('bikini', '分体泳衣', 99)],
      },
      {
        name: '配饰',
        products: [
          product('straw-hat', '遮阳草帽', 45),
          product('knitted-scarf', '针织围巾', 59),
          product('hair-ribbon', '蝴蝶结发饰', 15),
          product('folding-fan', '古风折扇', 25),
        ],
      },
    ],
  },
  {
    name: '男装',
    subcategories: [
      {
        name: '上装',
        products: [product('cotton-tshirt', '纯棉T恤', 59), product('safety-vest', '反光背心', 39)],
      },
      {
        name: '裤装',
        products: [product('jeans', '直筒牛仔裤', 139), product('beach-shorts', '沙滩短裤', 49)],
      },
      {
        name: '内衣袜子',
        products: [product('cotton-socks', '纯棉中筒袜', 25), product('briefs', '莫代尔内裤', 39)],
      },
      {
        name: '配件',
        products: [
          product('necktie', '商务领带', 49),
          product('baseball-cap', '棒球帽', 39),
          product('warm-gloves', '保暖手套', 35),
          product('top-hat', '绅士礼帽', 79),
        ],
      },
    ],
  },
  {
    name: '鞋包',
    subcategories: [
      {
        name: '女鞋',
        products: [
          product('high-heels', '细跟高跟鞋', 169),
          product('ballet-flats', '软底单鞋', 89),
          product('heeled-sandals', '一字带凉鞋', 109),
          product('leather-boots', '真皮长靴', 259),
        ],
      },
      {
        name: '男鞋',
        products: [
          product('leather-shoes', '商务皮鞋', 199),
          product('hiking-boots', '防水登山靴', 279),
          product('flip-flops', '人字拖', 19),
        ],
      },
      {
        name: '箱包',
        products: [
          product('handbag', '手提包', 189),
          product('clutch-bag', '晚宴手拿包', 99),
          product('coin-purse', '零钱包', 29),
          product('backpack', '双肩背包', 129),
          product('briefcase', '公文包', 219),
          product('suitcase', '万向轮行李箱', 269),
        ],
      },
    ],
  },
  {
    name: '美妆',
    subcategories: [
      {
        name: '彩妆',
        products: [product('lipstick', '丝绒口红', 69), product('nail-polish', '水性指甲油', 19)],
      },
      {
        name: '护肤',
        products: [product('body-lotion', '保湿身体乳', 49), product('hand-soap', '手工精油皂', 19)],
      },
      {
        name: '工具',
        products: [
          product('hand-mirror', '复古梳妆镜', 35),
          product('wide-comb', '宽齿按摩梳', 15),
          product('razor', '手动剃须刀', 29),
        ],
      },
      {
        name: '首饰',
        products: [product('diamond-ring', '锆石戒指', 99), product('bead-bracelet', '手串', 59)],
      },
    ],
  },
  {
    name: '食品',
    subcategories: [
      {
        name: '零食',
        products: [
          product('cookies', '黄油曲奇', 29),
          product('chocolate', '黑巧克力', 35),
          product('fruit-candy', '水果硬糖', 15),
          product('lollipop', '棒棒糖', 19),
          product('popcorn', '焦糖爆米花', 18),
          product('pretzel', '椒盐卷饼', 22),
          product('roasted-peanuts', '蒜香花生', 16),
          product('roasted-chestnuts', '糖炒栗子', 26),
          product('rice-crackers', '海苔米饼', 17),
        ],
      },
      {
        name: '糕点',
        products: [
          product('moon-cake', '广式月饼', 49),
          product('croissant', '可颂面包', 28),
          product('cupcake', '纸杯蛋糕', 32),
          product('doughnut', '甜甜圈', 25),
          product('custard', '焦糖布丁', 24),
        ],
      },
      {
        name: '方便速食',
        products: [
          product('noodles', '日式拉面', 36),
          product('dumplings', '手工水饺', 39),
          product('canned-fish', '即食罐头', 22),
          product('curry-rice', '咖喱拌饭', 19),
        ],
      },
      {
        name: '饮品',
        products: [
          product('green-tea', '明前绿茶', 79),
          product('coffee', '咖啡豆', 59),
          product('bubble-tea', '珍珠奶茶', 33),
          product('juice-box', '果汁饮料', 29),
          product('honey', '百花蜂蜜', 45),
        ],
      },
    ],
  },
  {
    name: '水果生鲜',
    subcategories: [
      {
        name: '水果',
        products: [
          product('red-apples', '红富士苹果', 35),
          product('oranges', '爆汁甜橙', 29),
          product('strawberries', '奶油草莓', 49),
          product('cherries', '车厘子', 89),
          product('grapes', '阳光葡萄', 45),
          product('watermelon', '麒麟西瓜', 39),
          product('mangoes', '台农芒果', 32),
          product('pineapple', '香水菠萝', 25),
          product('peaches', '水蜜桃', 38),
          product('kiwis', '绿心猕猴桃', 27),
          product('blueberries', '鲜果蓝莓', 42),
          product('lemons', '黄柠檬', 18),
        ],
      },
      {
        name: '蔬菜',
        products: [
          product('sweet-corn', '水果玉米', 24),
          product('tomatoes', '沙瓤番茄', 22),
          product('sweet-potatoes', '蜜薯', 19),
          product('mushrooms', '鲜香菇', 21),
        ],
      },
      {
        name: '肉蛋海鲜',
        products: [
          product('steak', '原切牛排', 129),
          product('shrimps', '深海大虾', 99),
          product('crab', '大闸蟹', 168),
          product('oysters', '鲜活生蚝', 69),
          product('eggs', '农家土鸡蛋', 32),
        ],
      },
    ],
  },
  {
    name: '母婴',
    subcategories: [
      { name: '喂养', products: [product('baby-bottle', '宽口径奶瓶', 59), product('milk', '儿童牛奶', 49)] },
      {
        name: '玩具',
        products: [
          product('teddy-bear', '毛绒泰迪熊', 69),
          product('yo-yo', '发光悠悠球', 25),
          product('kite', '微风风筝', 35),
          product('water-gun', '儿童水枪', 29),
          product('jigsaw', '益智拼图', 39),
          product('nesting-dolls', '木制套娃', 45),
          product('toy-train', '轨道小火车', 99),
          product('toy-robot', '遥控机器人', 159),
        ],
      },
      {
        name: '出行',
        products: [product('balance-scooter', '儿童滑板车', 149), product('balloons', '生日气球', 12)],
      },
    ],
  },
  {
    name: '数码',
    subcategories: [
      {
        name: '手机电脑',
        products: [
          product('smartphone', '智能手机', 1599),
          product('laptop', '轻薄笔记本电脑', 3299),
          product('keyboard', '机械键盘', 199, 'USB有线'),
          product('mouse', '无线静音鼠标', 49, '送鼠标垫'),
          product('monitor', '高清显示器', 799, '电脑主机通用'),
          product('printer', '家用打印机', 499),
        ],
      },
      {
        name: '影音',
        products: [
          product('headphones', '头戴式降噪耳机', 299),
          product('microphone', '直播麦克风', 159),
          product('camera', '复古数码相机', 1299),
          product('video-camera', '手持摄像机', 1099),
          product('radio', '便携收音机', 89),
          product('speaker', '蓝牙音箱', 129),
        ],
      },
      {
        name: '配件',
        products: [
          product('smart-watch', '智能手表', 399),
          product('game-controller', '无线游戏手柄', 139),
          product('battery', '充电电池', 35),
          product('charger-plug', '快充充电头', 45, '送USB3.0数据线'),
        ],
      },
    ],
  },
  {
    name: '家电',
    subcategories: [
      {
        name: '大家电',
        products: [product('television', '智能电视', 1899)],
      },
      {
        name: '小家电',
        products: [
          product('light-bulb', '护眼灯泡', 25),
          product('flashlight', '强光手电筒', 39),
          product('alarm-clock', '静音闹钟', 29),
          product('telephone', '复古电话机', 119),
          product('fondue-pot', '家用小火锅', 109),
        ],
      },
    ],
  },
  {
    name: '家居',
    subcategories: [
      {
        name: '家具',
        products: [
          product('sofa', '布艺沙发', 899),
          product('single-bed', '实木单人床', 759),
          product('dining-chair', '北欧餐椅', 139),
        ],
      },
      {
        name: '厨具',
        products: [
          product('teapot', '陶瓷茶壶', 79),
          product('frying-pan', '不粘平底锅', 99),
          product('chef-knife', '厨师刀', 69),
          product('chopsticks', '防滑筷子', 19),
          product('bowl-and-spoon', '釉下彩碗勺', 35),
          product('bento-box', '日式便当盒', 45),
          product('cutlery', '不锈钢刀叉', 29),
        ],
      },
      {
        name: '清洁',
        products: [
          product('broom', '软毛扫把', 29),
          product('bucket', '加厚水桶', 25),
          product('sponge', '洗碗海绵', 9),
          product('laundry-basket', '手编收纳篮', 49),
          product('toothbrush', '软毛牙刷', 15),
          product('paper-roll', '原木卷纸', 29),
        ],
      },
      {
        name: '装饰',
        products: [
          product('candle', '香薰蜡烛', 39),
          product('potted-plant', '绿萝盆栽', 29),
          product('cactus', '仙人掌盆栽', 18),
          product('bouquet', '鲜花花束', 99),
          product('picture-frame', '装饰挂画', 59),
          product('red-lantern', '红灯笼', 25),
          product('wind-chime', '日式风铃', 32),
          product('amphora', '陶艺花瓶', 89),
        ],
      },
    ],
  },
  {
    name: '运动',
    subcategories: [
      {
        name: '球类',
        products: [
          product('basketball', '耐磨篮球', 89),
          product('football', '训练足球', 79),
          product('volleyball', '软式排球', 69),
          product('tennis-racket', '网球拍', 159),
          product('badminton-racket', '羽毛球拍', 99),
          product('table-tennis-bat', '乒乓球拍', 59),
        ],
      },
      {
        name: '健身',
        products: [
          product('running-shoes', '轻便跑鞋', 189),
          product('boxing-gloves', '拳击手套', 119),
          product('skateboard', '四轮滑板', 139),
          product('roller-skates', '双排轮滑鞋', 219),
        ],
      },
      {
        name: '户外',
        products: [
          product('tent', '自动帐篷', 239),
          product('bicycle', '城市自行车', 699),
          product('fishing-rod', '碳素鱼竿', 149),
          product('compass', '户外指南针', 35),
          product('diving-mask', '浮潜面镜', 79),
          product('skis', '双板滑雪板', 899),
          product('ice-skates', '花样冰刀鞋', 299),
        ],
      },
    ],
  },
  {
    name: '文具',
    subcategories: [
      {
        name: '书写',
        products: [
          product('fountain-pen', '练字钢笔', 45),
          product('pencils', '六角铅笔', 12),
          product('crayons', '可水洗蜡笔', 25),
          product('paintbrush', '水彩画笔', 29),
        ],
      },
      {
        name: '办公',
        products: [
          product('notebook', '线圈笔记本', 15),
          product('paper-clips', '彩色回形针', 8),
          product('scissors', '不锈钢剪刀', 12),
          product('ruler', '直尺', 5),
          product('desk-calendar', '桌面台历', 22),
          product('books', '经典名著套装', 79),
        ],
      },
      {
        name: '乐器',
        products: [
          product('guitar', '电吉他', 399),
          product('violin', '入门小提琴', 459),
          product('drum', '儿童小军鼓', 129),
          product('trumpet', '降B调小号', 599),
        ],
      },
    ],
  },
  {
    name: '宠物',
    subcategories: [
      {
        name: '主粮零食',
        products: [product('dog-bones', '磨牙骨头', 29), product('cat-fish-snack', '猫咪小鱼干', 25)],
      },
      {
        name: '用品',
        products: [product('pet-yarn-ball', '逗猫毛线球', 12), product('tropical-fish', '观赏热带鱼', 35)],
      },
    ],
  },
  {
    name: '车品',
    subcategories: [
      {
        name: '汽车用品',
        products: [
          product('toy-car', '合金汽车模型', 69),
          product('toolbox', '车载工具箱', 129),
          product('fire-extinguisher', '车载灭火器', 59),
        ],
      },
      {
        name: '骑行',
        products: [product('helmet', '骑行头盔', 99), product('motor-scooter', '电动踏板车', 2399)],
      },
    ],
  },
]
