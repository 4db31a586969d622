/**
 * Builds a tree of provinces, cities and counties from space-separated names and answers lookups
 * by code. Only provinces have their code written out; the others get theirs from their place in
 * the list, so inserting or reordering names renumbers those behind.
 */
const named: [number, string, string][] = [
  [110000, '北京市', '北京市'],
  [120000, '天津市', '天津市'],
  [310000, '上海市', '上海市'],
  [320000, '江苏省', '南京市 无锡市 徐州市 常州市 苏州市'],
  [330000, '浙江省', '杭州市 宁波市 温州市 嘉兴市'],
  [350000, '福建省', '福州市 厦门市 莆田市 三明市 泉州市'],
  [360000, '江西省', '南昌市 景德镇市 萍乡市 九江市'],
  [420000, '湖北省', '武汉市 黄石市 十堰市 宜昌市 襄阳市'],
  [
    430000,
    '湖南省',
    '长沙市 株洲市 湘潭市 衡阳市 邵阳市 岳阳市 常德市 张家界市 益阳市 郴州市 永州市 怀化市 娄底市',
  ],
  [440000, '广东省', '广州市 韶关市 深圳市 珠海市 汕头市 佛山市'],
  [500000, '重庆市', '重庆市'],
  [510000, '四川省', '成都市 自贡市 攀枝花市 泸州市 德阳市'],
]
/**
 * Cities without an entry fall back to the same two county names.
 */
const countiesOf: Record<string, string> = {
  长沙市: '芙蓉区 天心区 岳麓区 开福区 雨花区 望城区 长沙县 浏阳市 宁乡市',
  株洲市: '荷塘区 芦淞区 石峰区 天元区 渌口区 攸县 茶陵县 炎陵县 醴陵市',
  湘潭市: '雨湖区 岳塘区 湘潭县 湘乡市 韶山市',
  重庆市: '万州区 渝中区 江北区 沙坪坝区 南岸区',
}

interface Region {
  id: number
  name: string
  parts: Region[]
}

const partsOf = (names: string, first: number, step: number, parts: (name: string) => string) =>
  names.split(' ').map((name, place): Region => {
    // Under 430000 the second city gets 430100 + 1 * 100 = 430200, and its third county 430202 + 2
    // = 430204.
    const id = first + place * step
    const below = parts(name)
    // Splitting an empty string still yields one name, so without this check the recursion would
    // never end.
    return { id, name, parts: below ? partsOf(below, id + 2, 1, () => '') : [] }
  })

/** The country's provinces, their cities and counties: some of each, by administrative code. */
export const regions = named.map(
  ([id, name, cities]): Region => ({
    id,
    name,
    parts: partsOf(cities, id + 100, 100, city => countiesOf[city] ?? '城关区 经开区'),
  }),
)

/**
 * Counties are not searched: their codes give an empty list, as unknown ones do.
 */
export const partsOfRegion = (id: unknown) =>
  regions.flatMap(province => [province, ...province.parts]).find(one => one.id === Number(id))
    ?.parts ?? []

const everyRegion = regions.flatMap(province => [
  province,
  ...province.parts,
  ...province.parts.flatMap(({ parts }) => parts),
])
export const regionName = (id: unknown) =>
  everyRegion.find(region => region.id === Number(id))?.name ?? ''
