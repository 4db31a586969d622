/*
 * Answers map requests from data held here, so addresses, weather, routes and place searches need
 * no outside service. Requests arrive through the on helper, which registers a path and wraps the
 * answer in the reply envelope. Address lookup and text search read the same places table, while
 * the district tree comes from the shared regions records. Nothing is stored between calls.
 */
import { body, type Platform } from '../../platform'
import { regions } from '../../records/regions'

const CITY = '长沙市'

const places = [
  ['湘味小馆(麓谷店)', '岳麓区', '麓谷大道27号', 112.881, 28.212],
  ['麓谷雅苑', '岳麓区', '桐梓坡西路204号', 112.8872, 28.2189],
  ['麓谷企业广场', '岳麓区', '麓云路100号', 112.8795, 28.2268],
  ['河畔花园', '开福区', '林语路88号', 112.9836, 28.2041],
  ['河畔公园', '开福区', '湘江中路二段', 112.9702, 28.2012],
  ['五一广场', '天心区', '黄兴中路', 112.9765, 28.1948],
  ['橘子洲', '岳麓区', '橘子洲头2号', 112.9611, 28.1874],
  ['古汉新城', '芙蓉区', '古汉路16号', 113.0295, 28.2063],
  ['马王堆蔬菜市场', '芙蓉区', '古汉路39号', 113.0248, 28.2031],
  ['红星市场', '雨花区', '韶山南路108号', 113.0105, 28.1136],
  ['洞井市场', '雨花区', '洞井路45号', 113.0162, 28.1018],
  ['长沙南站', '雨花区', '花侯路', 113.0655, 28.1469],
] as const

/** The map service around the platform, for a build without its key. */
export default function mapService(platform: Platform) {
  // The answer is spread after status, so an answer with its own status key would override the
  // '1'.
  const on = (path: string, answer: (data: Record<string, string>) => object) =>
    platform.on(`amap/${path}`, ({ data }) => body({ status: '1', ...answer(data) }), {
      open: true,
    })

  on('v3/geocode/regeo', ({ location = '' }) => {
    const [lon, lat] = location.split(',').map(Number) as [number, number]
    // Squared degrees are enough to rank places, since a root would not change the order.
    const far = ([, , , x, y]: (typeof places)[number]) => (x - lon) ** 2 + (y - lat) ** 2
    // Sorting works in place, so it runs on a copy of the shared table. The point 112.9765,28.1948
    // is at distance 0 from 五一广场 and gives 湖南省长沙市天心区黄兴中路五一广场.
    const [name, district, address] = [...places].sort((a, b) => far(a) - far(b))[0]!
    return {
      regeocode: {
        formatted_address: `湖南省${CITY}${district}${address}${name}`,
        addressComponent: {
          province: '湖南省',
          city: CITY,
          district,
          township: `${district.replace('区', '')}街道`,
          adcode: '430100',
          streetNumber: { location },
        },
      },
    }
  })

  on('v3/weather/weatherInfo', () => ({
    lives: [{ city: CITY, temperature: '9', weather: '多云' }],
  }))
  // Cars turn once on their way.
  on('v3/direction/driving', ({ origin = '', destination = '' }) => ({
    route: {
      paths: [
        {
          steps: [
            { polyline: `${origin};${destination.split(',')[0]},${origin.split(',')[1]}` },
            { polyline: `${destination.split(',')[0]},${origin.split(',')[1]};${destination}` },
          ],
        },
      ],
    },
  }))

  on('v5/place/text', ({ keywords = '', region, page_num, page_size }) => {
    // A missing keyword matches each name, and a region other than CITY finds nothing.
    const found = places.filter(([name]) => (!region || region === CITY) && name.includes(keywords))
    // Pages count from 1: page 2 of size 5 starts at index 5 and ends before index 10.
    const from = (Number(page_num) - 1) * Number(page_size)
    return {
      pois: found
        .slice(from, from + Number(page_size))
        .map(([name, adname, address, lon, lat]) => ({
          name,
          pname: '湖南省',
          cityname: CITY,
          adname,
          address,
          location: `${lon},${lat}`,
        })),
    }
  })

  // A city without an entry here gets an empty center in the district tree.
  const centres: Record<string, string> = {
    长沙市: '112.938814,28.228209',
    株洲市: '113.134002,27.827550',
    湘潭市: '112.944052,27.829730',
  }
  on('v3/config/district', () => ({
    districts: [
      {
        districts: regions.map(({ id, name, parts }) => ({
          adcode: String(id),
          name,
          districts: parts.map(city => ({
            adcode: String(city.id),
            name: city.name,
            center: centres[city.name] ?? '',
          })),
        })),
      },
    ],
  }))
}
