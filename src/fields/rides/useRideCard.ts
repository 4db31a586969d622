import { baseImgUrl } from '@/common/config'
import { webLink } from '@/common/sharing'
import { useMenuCard } from '@/components/useMenuCard'

/** What is passed on of the rides' pages: their own addresses name the user and their phone number. */
export function useRideCard(city = () => '') {
  const card = () => ({
    title: 'Velmora出行',
    text: '经济便捷',
    link: webLink('/pages/webViewFives/dache', { cityname: city() }),
    picture: `${baseImgUrl}logo.png`,
  })
  useMenuCard(() => card().link, card)
  return card
}
