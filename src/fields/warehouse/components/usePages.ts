import { computed, type Ref, reactive, ref, watch } from 'vue'
import { toast } from '@/common/feedback'

/** Leafs through rows that have come in one piece; rows that are read again leave the page open. */
export function usePages<Row>(
  rows: () => readonly Row[],
  size: number,
  page: Ref<number> = ref(1),
) {
  const typed = ref('')
  const pages = computed(() => Math.ceil(rows().length / size))
  watch(pages, count => {
    page.value = Math.max(1, Math.min(page.value, count))
  })
  return reactive({
    page,
    pages,
    rows: computed(() => rows().slice((page.value - 1) * size, page.value * size)),
    typed,
    tiaozhuanye() {
      const wanted = Number(typed.value)
      typed.value = ''
      if (Number.isInteger(wanted) && wanted >= 1 && wanted <= pages.value) page.value = wanted
      else toast('请输入正确的页码')
    },
  })
}
